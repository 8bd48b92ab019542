import { CCommentaire } from './CCommentaire'
import { CEditeurFormule } from './CEditeurFormule'
import { CImage } from './CImage'
import { CLatex } from './CLatex'
import { CValeurAffichee } from './CValeurAffichee'

/** What figures can hold of this folder. */
export const textClasses = [CCommentaire, CEditeurFormule, CImage, CLatex, CValeurAffichee]
