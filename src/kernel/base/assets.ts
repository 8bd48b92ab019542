/**
 * Address of a file that is served beside the program. The page server gives these files from the
 * root; a built program has them in the folder of its parts.
 */
export function assetUrl(path: string): string {
  if (import.meta.env.DEV) return `${location.origin}/${path}`
  const program = import.meta.url
  return new URL(`parts/${path}`, program).href
}
