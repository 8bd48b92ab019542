import ar from './base/ar'
import de from './base/de'
import en from './base/en'
import es from './base/es'
import fr from './base/fr'

/** Small, and every figure needs one: they come with the program. */
export const baseTables = { fr, en, es, de, ar }
