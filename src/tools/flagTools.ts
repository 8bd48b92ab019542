/*
 * Two factories make tools that set one flag on a picked object: fixed for pins, marquePourTrace
 * for traces. The value to set also decides what can be picked, namely objects that do not have it
 * yet. That is why the tables list the tools in pairs, one to set the flag and one to clear it. A
 * run picks, changes the object, tells the user and then commits.
 */
import { select, type Wanted } from '../editing/queries'
import type { KvxApp } from '../editor/KvxApp'
import type { TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { aDisplay, aMobilePoint, anAngleMark, aPoint, type Kind } from './kinds'
import type { Tool, ToolRow } from './Tool'

type Row = ToolRow & { readonly hint: TextKey }

/** Pins objects of a kind, or frees them again, one after another. */
function pin(kind: Kind<CElementGraphique>, fixed: boolean, { hint, ...row }: Row): Tool {
  // The state looked for is the opposite of the one to set: when fixed is true, pinned is false,
  // and the objects still free are listed.
  const wanted: Wanted = { kind: kind.mask, shown: true, existing: true, pinned: !fixed }
  const candidates = (app: KvxApp) =>
    select(app.listePr, wanted).filter(object => app.isOwn(object)) as CElementGraphique[]
  return {
    ...row,
    // The run picks among the same candidates, so the tool is available just when there is
    // something to pick.
    available: app => candidates(app).length > 0,
    async run(run) {
      run.change(await run.pick(kind, { hint, among: candidates(run.app) }), { fixed })
      run.tell(fixed ? 'ObPunaise' : 'ObDepunaise')
      run.commit()
    },
  }
}

export const pins: readonly Tool[] = [
  pin(aMobilePoint, true, {
    name: 'Punaiser',
    id: 32955,
    level: 1,
    at: ['Points', 17],
    hint: 'indPun',
  }),
  pin(aMobilePoint, false, {
    name: 'Depunaiser',
    id: 32956,
    level: 1,
    at: ['Points', 18],
    hint: 'indDepun',
  }),
  pin(aDisplay, true, {
    name: 'PunaiserAff',
    id: 32957,
    level: 1,
    at: ['Disp', 16],
    hint: 'indPunAff',
  }),
  pin(aDisplay, false, {
    name: 'DepunaiserAff',
    id: 32958,
    level: 1,
    at: ['Disp', 17],
    hint: 'indDepunAff',
  }),
  pin(anAngleMark, true, {
    name: 'PunaiserMarqueAng',
    id: 32959,
    level: 2,
    at: ['Marques', 6],
    hint: 'indPunMarqueAng',
  }),
  pin(anAngleMark, false, {
    name: 'DepunaiserMarqueAng',
    id: 32960,
    level: 2,
    at: ['Marques', 7],
    hint: 'indDepun',
  }),
]

/** Where the figure shows traces, points that are marked leave theirs. */
function trace(marquePourTrace: boolean, toast: TextKey, { hint, ...row }: Row): Tool {
  return {
    ...row,
    async run(run) {
      const points = select(run.list, { kind: aPoint.mask, shown: true })
      // Points that already have the wanted value are left out: with marquePourTrace true, just
      // the unmarked ones remain.
      const among = points.filter(
        point => point.marquePourTrace !== marquePourTrace && run.isOwn(point),
      )
      run.change(await run.pick(aPoint, { hint, among }), { marquePourTrace })
      run.tell(toast)
      run.commit()
    },
  }
}

export const traces: readonly Tool[] = [
  trace(true, 'PtMarque', {
    name: 'MarquerPt',
    id: 32029,
    level: 1,
    at: ['Points', 19],
    hint: 'indMarq',
  }),
  trace(false, 'PtDemarque', {
    name: 'DemarquerPt',
    id: 32030,
    level: 1,
    at: ['Points', 20],
    hint: 'indDemarq',
  }),
]
