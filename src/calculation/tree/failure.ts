/**
 * Every evaluation that has no value throws this one object: a curve fails at hundreds of samples
 * per redraw, and a stack trace for each would cost more than the samples.
 */
export const calculationFailure = new Error('Erreur de calcul')

/** Thrown where a formula of another kind is needed: the imaginary unit in a real one, for instance. */
export const noRealValue = new Error('Appel de Ccb.resultat')

export function echec(): never {
  throw calculationFailure
}
