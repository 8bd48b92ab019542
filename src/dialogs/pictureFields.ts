/*
 * Builds the two dialog fields that turn a file into a picture of the figure and give it a width.
 * A chosen or dropped file goes through `readPicture`, one file at a time, and the first field
 * answers with its bytes as the value and its other data in `also`. The second field looks for
 * that data among the answers above it and proposes a width from it, so it has to stand below the
 * picture in a form.
 */
import type { CValeur } from '../calculation/objects/CValeur'
import { createHtmlElement } from '../kernel/base/dom'
import { getText } from '../kernel/base/texts'
import type { WindowSize } from '../kernel/base/values'
import type { CImage } from '../objects/texts/CImage'
import { type Field, formula, input } from './fields'
import { firstWidth, type PictureData, readPicture } from './pictureFile'

/** The file of a new picture, chosen or dropped here; one that the figure has keeps its own. */
export const pictureField: Field<Uint8Array> = {
  label: 'Image',
  build({ list, object }) {
    const element = createHtmlElement('div', { class: 'file' })
    const browse = createHtmlElement('button', { type: 'button', autofocus: '' })
    const name = createHtmlElement('span', { dir: 'auto' })
    browse.textContent = getText('Parcourir')
    element.append(browse, name)
    let picture: PictureData | null = null
    let reading: Promise<void> = Promise.resolve()
    // Files queue up behind `reading`: a small file taken after a large one still finishes last,
    // so the latest choice wins. A failed `readPicture` is caught inside, which keeps the chain
    // going for the next file.
    const take = (file: File | undefined) => {
      if (file === undefined) return
      const read = async () => {
        // Cleared first, so that a file that fails leaves an error for `read` and not the picture
        // before it.
        picture = null
        try {
          picture = await readPicture(file, list.documentProprietaire?.dimf as WindowSize)
        } catch (error) {
          console.error(error)
        }
        name.textContent = file.name
        element.dispatchEvent(new Event('input', { bubbles: true }))
      }
      reading = reading.then(read)
    }
    browse.addEventListener('click', () => {
      const chooser = input('file', { accept: '.png,.jpg,.jpeg,.gif' })
      chooser.addEventListener('change', () => take(chooser.files?.[0]))
      chooser.click()
    })
    element.addEventListener('dragover', event => event.preventDefault())
    element.addEventListener('drop', event => {
      event.preventDefault()
      take(event.dataTransfer?.files[0])
    })
    return {
      element,
      // With no object at all the comparison is `undefined === 0`, so the field does not apply
      // then either.
      applies: () => (object as CImage | null)?.image.length === 0,
      ready: () => reading,
      read() {
        if (picture === null) return { error: 'FichierErr' }
        const { image, ...also } = picture
        return { value: image, also }
      },
    }
  },
}

const width = formula('Larg', { start: '0' })

/** The width of a picture; as long as nobody has touched it, it suits the file. */
export const widthField: Field<CValeur> = {
  ...width,
  help: ['ImgDlg1', 'ImgDlg2', 'ImgDlg3'],
  build(about, now) {
    const control = width.build(about, now)
    const element = control.element as HTMLInputElement
    // The last text that the program put there; a different text in the input means that the user
    // has typed.
    let proposed = element.value
    return {
      ...control,
      read(above) {
        const picture = above as Partial<PictureData>
        if (picture.image && element.value === proposed) {
          // For a picture of 1600 × 1200 in a window of 800 × 600 the limit is min(400, 600) =
          // 400, so -400 is proposed; one 300 wide gets 0. A second file replaces the proposal as
          // long as the input still shows it.
          const window = about.list.documentProprietaire?.dimf as WindowSize
          proposed = String(firstWidth(picture as PictureData, window))
          element.value = proposed
        }
        const answer = control.read(above)
        const hasUnit = about.list.pointeurLongueurUnite !== null
        // A positive width without a unit length is accepted, but with a doubt; zero and negative
        // widths pass without one.
        if ('error' in answer || hasUnit || answer.value.rendValeur() <= 0) return answer
        return { ...answer, doubt: 'avertImNoUnit' }
      },
    }
  },
}
