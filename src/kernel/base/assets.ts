/**
 * Address of a file that is served beside the program. The page server gives these files from the
 * root; a built program keeps them next to its scripts.
 */
export function assetUrl(path: string): string {
  if (import.meta.env.DEV) return `${location.origin}/${path}`
  // Not by "new URL": bundlers of host pages would take that for a wish to have all files here.
  return import.meta.url.replace(/[^/]*$/, path)
}
