import type { Fields, Form } from '../dialogs/form'
import type { KvxApp } from '../editor/KvxApp'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { Kind } from './kinds'

/** What tools need a figure to have; they are offered, but cannot be used without. */
type Need = (app: KvxApp) => boolean

export const aUnitLength: Need = app => app.listePr.pointeurLongueurUnite !== null

/** So many values of some calculation kinds. */
export const values =
  (kinds: NatureMask, count = 1): Need =>
  app =>
    app.holdings.values(kinds) >= count

export const aFrame = values(CalcNatures.NRepere)

/** So many objects of some kind that can be seen. */
export const shown =
  ({ mask }: Kind<CElementGraphique>, count = 1): Need =>
  app =>
    app.holdings.shown(mask) >= count

/** Something to choose from for every question of a form. */
export const answers =
  ({ fields }: Form<Fields>): Need =>
  app =>
    Object.values(fields).every(
      ({ needs }) => needs === undefined || app.holdings.values(needs) > 0,
    )
