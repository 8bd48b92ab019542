import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { fields } from '../../kernel/model/record'
import { CMacro, CMacroAvecListe, slice, TypesAnimation } from './CMacro'
import { clock } from './clock'

/**
 * Sequences of sequences can hold more steps than a page will ever get through. Nearest to the limit
 * comes a sequence of a hundred sequences that run a hundred macros each, which still runs.
 */
const mostSteps = 10_000

/** Runs other macros one after another; the first that cannot run ends it. */
export class CMacroSuiteMacros extends CMacroAvecListe {
  static override readonly className = 'CMacroSuiteMacros'

  private nombreEtapes = 0
  private indiceMacroEnCours = -1
  private avance = false
  private suivanteAttendue = false

  override filled(): void {
    super.filled()
    this.nombreEtapes = 0
    for (const macro of this.listeAssociee)
      this.nombreEtapes += macro instanceof CMacroSuiteMacros ? macro.nombreEtapes : 1
  }

  /** What it runs: nothing, where that would never end. */
  macros(): readonly CMacro[] {
    if (this.nombreEtapes > mostSteps) return []
    return this.listeAssociee.filter(object => object instanceof CMacro)
  }

  /** The step that acts now; none does while the next one waits for the page. */
  private courante(): CMacro | null {
    if (!this.executionEnCours || this.suivanteAttendue) return null
    return this.macros()[this.indiceMacroEnCours] ?? null
  }

  override macroEnCours(): CMacro {
    return this.courante()?.macroEnCours() ?? this
  }

  override typeAnimation(): number {
    return this.courante()?.macroEnCours().typeAnimation() ?? TypesAnimation.sansAnimation
  }

  override executionPossible(): boolean {
    return this.macros().some(macro => macro.executionPossible())
  }

  override executeSimple(follow: (variable: CVariableBornee) => void): void {
    for (const macro of this.macros()) macro.executeSimple(follow)
  }

  protected override execute(): void {
    this.indiceMacroEnCours = -1
    this.avance = false
    this.executionEnCours = true
    this.passageMacroSuiv()
  }

  /**
   * Called by each macro that ends. Many end within their own `execute`, so that this is called
   * again from there: the next one then waits for the loop to come round. Steps that would hold the
   * page for too long together go on a little later.
   */
  override passageMacroSuiv(): void {
    if (this.listeProprietaire.terminerMacros) return
    this.suivanteAttendue = true
    if (this.avance) return
    this.cesse()
    this.avance = true
    const pause = clock.now() + slice
    while (this.suivanteAttendue) {
      this.suivanteAttendue = false
      const macro = this.macros()[++this.indiceMacroEnCours]
      if (macro?.executionPossible()) macro.demarre(this)
      else this.executionEnCours = false
      if (this.suivanteAttendue && clock.now() > pause) {
        this.repete(0, () => this.passageMacroSuiv())
        break
      }
    }
    this.avance = false
    if (!this.executionEnCours) super.passageMacroSuiv()
  }

  override arrete(): void {
    this.courante()?.arrete()
    this.cesse()
    this.executionEnCours = false
  }

  /** Pressed between two steps: none follows. */
  override termineAction(): void {
    this.arrete()
    super.passageMacroSuiv()
  }
}

/** Waits some seconds, or for the next press. */
export class CMacroPause extends CMacro {
  static override readonly className = 'CMacroPause'
  static override readonly record = fields<CMacroPause>(f => [f.int('dureePause')])

  dureePause = 1

  override typeAnimation(): number {
    return this.dureePause === 0 ? TypesAnimation.sansAnimation : TypesAnimation.animationParTimer
  }

  override attendClic(): boolean {
    return this.dureePause === 0 && this.executionEnCours
  }

  override clic(): void {
    this.termineAction()
  }

  protected override execute(): void {
    this.commence()
    if (this.dureePause === 0) return
    const end = clock.now() + this.dureePause * 1000
    this.repete(50, () => {
      if (clock.now() > end) this.termineAction()
    })
  }
}

/**
 * The address of a sound, given its path beside the page, in a format that the browser plays. A
 * figure can come from anybody, so its sounds are files of the page's own site: no other machine,
 * and no address that asks the site to do something.
 */
function soundAddress(path: string, extension: string): string | null {
  // In a path these signs belong to a name; in an address they would end the path.
  const file = path.replace(/\.[^./\\]*$/, '').replace(/[?#]/g, encodeURIComponent) + extension
  const page = new URL(document.baseURI)
  try {
    const address = new URL(file, page)
    return address.protocol === page.protocol && address.host === page.host ? address.href : null
  } catch {
    return null
  }
}

export class CMacroJouantSon extends CMacro {
  static override readonly className = 'CMacroJouantSon'
  static override readonly record = fields<CMacroJouantSon>(f => [f.utf('wavePath')])

  /** Path of the sound beside the page; the browser chooses between its .mp3 and its .ogg. */
  wavePath = ''
  private audio: HTMLAudioElement | null = null

  override filled(): void {
    super.filled()
    this.audio = this.prepareAudio()
  }

  private prepareAudio(): HTMLAudioElement | null {
    if (typeof document === 'undefined' || this.wavePath === '') return null
    const audio = document.createElement('audio')
    const address = soundAddress(
      this.wavePath,
      audio.canPlayType('audio/mp3') === '' ? '.ogg' : '.mp3',
    )
    if (address === null) return null
    // Opening a figure asks the site for nothing; pressing its button does.
    audio.preload = 'none'
    audio.src = address
    return audio
  }

  override resteAuDemarrage(): boolean {
    return false
  }

  protected override execute(): void {
    // A sound that cannot be played is simply not heard, and what follows it in a sequence runs.
    this.audio?.play().catch(() => {})
    this.termineAction()
  }
}
