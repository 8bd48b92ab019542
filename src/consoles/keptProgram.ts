/**
 * What the user writes is there again when the page is opened anew. Each console of a site has a place
 * of its own, and so has each program that a page gives: a newer one is shown.
 */
export function keptProgram(
  language: 'javascript' | 'python',
  given: string | null,
  commands: Element,
) {
  const usual = `${language}Code`
  const number = [...document.querySelectorAll('.kvxUiCommands')].indexOf(commands)
  const key = `${usual} ${location.pathname}${location.search} ${number} ${given ?? ''}`
  return {
    read(): string | null {
      try {
        // Pages can leave a program for all their consoles.
        return localStorage.getItem(key) ?? (given === null ? localStorage.getItem(usual) : null)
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
