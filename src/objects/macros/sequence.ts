import type { CValDyn } from '../../calculation/objects/CValDyn'
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { fields } from '../../kernel/model/record'
import { CMacro, CMacroAvecListe, TypesAnimation } from './CMacro'
import { clock } from './clock'

/** Runs other macros one after another; the first that cannot run ends it. */
export class CMacroSuiteMacros extends CMacroAvecListe {
  static override readonly className = 'CMacroSuiteMacros'

  private indiceMacroEnCours = -1
  private avance = false
  private suivanteAttendue = false

  macros(): readonly CMacro[] {
    return this.listeAssociee.filter(object => object instanceof CMacro)
  }

  private courante(): CMacro | null {
    return (this.executionEnCours && this.macros()[this.indiceMacroEnCours]) || null
  }

  override macroEnCours(): CMacro {
    return this.courante()?.macroEnCours() ?? this
  }

  override typeAnimation(): number {
    return this.courante()?.macroEnCours().typeAnimation() ?? TypesAnimation.sansAnimation
  }

  override agitSurVariable(variable: CVariableBornee): boolean {
    return this.macros().some(macro => macro.agitSurVariable(variable))
  }

  override affecteValeurAVariable(object: CValDyn): boolean {
    return this.macros().some(macro => macro.affecteValeurAVariable(object))
  }

  override executionPossible(): boolean {
    return this.macros().some(macro => macro.executionPossible())
  }

  override executeSimple(): void {
    for (const macro of this.macros()) macro.executeSimple()
  }

  override execute(): void {
    this.indiceMacroEnCours = -1
    this.executionEnCours = true
    this.passageMacroSuiv()
  }

  /**
   * Called by each macro that ends. Many end within their own `execute`, so that this is called
   * again from there: the next one then waits for the loop to come round.
   */
  override passageMacroSuiv(): void {
    if (this.listeProprietaire.terminerMacros) return
    this.suivanteAttendue = true
    if (this.avance) return
    this.avance = true
    try {
      while (this.suivanteAttendue) {
        this.suivanteAttendue = false
        const macro = this.macros()[++this.indiceMacroEnCours]
        if (!macro?.executionPossible()) {
          this.executionEnCours = false
          super.passageMacroSuiv()
          return
        }
        macro.setMacroLanceuse(this)
        macro.execute(true)
      }
    } finally {
      this.avance = false
    }
  }

  override arrete(): void {
    this.courante()?.arrete()
    this.executionEnCours = false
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

  override execute(): void {
    this.executionEnCours = true
    if (this.dureePause === 0) return
    const end = clock.now() + this.dureePause * 1000
    this.repete(50, () => {
      if (clock.now() > end) this.termineAction()
    })
  }
}

export class CMacroJouantSon extends CMacro {
  static override readonly className = 'CMacroJouantSon'
  static override readonly record = fields<CMacroJouantSon>(f => [f.utf('wavePath')])

  /** Path of the sound beside the page; the browser chooses between its .mp3 and its .ogg. */
  wavePath = ''
  private audio: HTMLAudioElement | null = null

  /** Sounds come from where the page comes from: a figure must not call other machines. */
  prepareAudio(): HTMLAudioElement | null {
    if (this.audio !== null || typeof document === 'undefined' || this.wavePath === '')
      return this.audio
    const audio = document.createElement('audio')
    const extension = audio.canPlayType('audio/mp3') !== '' ? '.mp3' : '.ogg'
    const path = this.wavePath.replace(/\.[^./\\]*$/, '') + extension
    const address = URL.parse(path, document.baseURI)
    if (address === null || address.origin !== new URL(document.baseURI).origin) return null
    audio.src = address.href
    this.audio = audio
    return audio
  }

  override executionPossible(): boolean {
    return this.prepareAudio() !== null
  }

  override execute(): void {
    // A sound that cannot be played is simply not heard.
    this.prepareAudio()
      ?.play()
      .catch(() => {})
    this.termineAction()
  }
}
