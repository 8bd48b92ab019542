/** Files that a page brings along, by the names under which the program asks for them. */
export const heldFile = (path: string): string | undefined =>
  (globalThis as { kvxFiles?: Readonly<Record<string, string>> }).kvxFiles?.[path]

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
