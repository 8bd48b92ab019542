import { getUiLanguage } from '../kernel/base/texts'

/** Where the pages of the help and the program's own site are; a build can have neither. */
export const helpPages: string = import.meta.env.VITE_HELP_PAGES ?? ''
export const webSite: string = import.meta.env.VITE_WEB_SITE ?? ''

export const openPage = (address: string) => void window.open(address, '_blank', 'noopener')

/** Help is written in three languages. */
export function openHelp(): void {
  const language = getUiLanguage()
  const written = language === 'de' || language === 'ar' ? 'en' : language
  openPage(`${helpPages}${written}/KorvantixHelp.htm`)
}
