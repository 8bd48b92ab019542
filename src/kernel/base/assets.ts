/**
 * Files that a page brings along, by the names under which the program asks for them. An element of the
 * page answers to such names too, and a stranger may have written it: only texts count.
 */
export function heldFile(path: string): string | undefined {
  const { kvxFiles } = globalThis as { kvxFiles?: Readonly<Record<string, unknown>> }
  const held = kvxFiles?.[path]
  return typeof held === 'string' ? held : undefined
}

/**
 * Address of a file that is served beside the program. The page server gives these files from the
 * root; a built program has them in the folder of its parts.
 */
export function assetUrl(path: string): string {
  const held = heldFile(path)
  if (held !== undefined) return held
  if (import.meta.env.DEV) return `${location.origin}/${path}`
  const program = import.meta.url
  return new URL(`parts/${path}`, program).href
}
