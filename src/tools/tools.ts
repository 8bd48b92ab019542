import * as capture from './capture'
import * as circleTools from './circleTools'
import * as editTools from './editTools'
import * as lineTools from './lineTools'
import * as markTools from './markTools'
import * as meetTools from './meetTools'
import * as placedPointTools from './placedPointTools'
import * as pointTools from './pointTools'
import * as polygonTools from './polygonTools'
import type { Tool } from './Tool'
import * as transformTools from './transformTools'

/** The files of tools. Whatever tool they export is offered where its own row says. */
const files = [
  capture,
  pointTools,
  meetTools,
  placedPointTools,
  lineTools,
  circleTools,
  polygonTools,
  markTools,
  transformTools,
  editTools,
]

const isTool = (value: unknown): value is Tool =>
  typeof value === 'object' && value !== null && 'run' in value && 'at' in value

export const tools: readonly Tool[] = files
  .flatMap((file): unknown[] => Object.values(file).flat())
  .filter(isTool)

export const toolByName: ReadonlyMap<string, Tool> = new Map(tools.map(tool => [tool.name, tool]))
