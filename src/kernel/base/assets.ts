/**
 * Address of a file that is served beside the program. The page server gives these files from the
 * root; a built program keeps them next to its scripts.
 */
export function assetUrl(path: string): string {
  return new URL(import.meta.env.DEV ? `/${path}` : `./${path}`, import.meta.url).href
}
