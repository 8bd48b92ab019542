/**
 * What the user writes is there again when the page is opened anew. A program that the page gives has
 * a place of its own, so that another page, or a newer program, shows what it gives.
 */
export function keptProgram(language: 'javascript' | 'python', given: string | null) {
  const key = `${language}Code${given === null ? '' : ` ${given}`}`
  return {
    read(): string | null {
      try {
        return localStorage.getItem(key)
      } catch {
        return null
      }
    },
    write(text: string): void {
      try {
        if (text === given) localStorage.removeItem(key)
        else localStorage.setItem(key, text)
      } catch (error) {
        // Some browsers keep nothing for pages that they don't trust.
        console.error(error)
      }
    },
  }
}
