import type { TextKey } from '../kernel/base/texts'
import type { About, Field } from './fields'

// biome-ignore lint/suspicious/noExplicitAny: each field has a type of its own
export type Fields = Readonly<Record<string, Field<any>>>

export type Values<F extends Fields> = {
  readonly [K in keyof F]: F[K] extends Field<infer T> ? T : never
}

export interface Preview<F extends Fields> {
  readonly element: HTMLElement
  /** Called at each change, with what can be read of the fields. */
  show(entered: Partial<Values<F>>): void
}

/**
 * The rows of a dialog about an object. They are named like the object's own properties, so that one
 * form makes it and changes it:
 *
 *     export const rotationForm = form({ title: 'AngleRot', fields: { angle: angle('Angle') } })
 */
export interface Form<F extends Fields> {
  readonly title: TextKey
  /** What the title goes on with: the names of what the form is about. */
  readonly words?: string
  readonly fields: F
  /** A last look at all values together: what is wrong, and the field it is about. */
  verify?(
    values: Values<F>,
    about: About,
  ): readonly [error: TextKey, field: keyof F & string, more?: string] | null
  /** Something that shows what the values give, while they are typed. */
  preview?(about: About): Preview<NoInfer<F>>
}

/** Lets the fields of a form give its type. */
export const form = <F extends Fields>(form: Form<F>): Form<F> => form
