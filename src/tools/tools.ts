/*
 * Gathers the tools that the imported modules export into one flat list, and indexes that list by
 * name. The modules are read as namespaces, so a tool joins by being exported from one that stands
 * in `files`; whatever else is exported beside it is sifted out by its shape. Both results are
 * built when the module is evaluated, and `toolByName` is derived from `tools`, so the two refer
 * to the same objects.
 */
import * as capture from './capture'
import * as circleTools from './circleTools'
import * as constructionTools from './constructionTools'
import * as copyTools from './copyTools'
import * as creationTools from './creationTools'
import * as displayTools from './displayTools'
import * as editTools from './editTools'
import * as flagTools from './flagTools'
import * as frameTools from './frameTools'
import * as functionTools from './functionTools'
import * as instrumentTools from './instrumentTools'
import * as lineTools from './lineTools'
import * as linkTools from './linkTools'
import * as locusTools from './locusTools'
import * as macroTools from './macroTools'
import * as markTools from './markTools'
import * as matrixTools from './matrixTools'
import * as measureTools from './measureTools'
import * as meetTools from './meetTools'
import * as numberTools from './numberTools'
import * as orderTools from './orderTools'
import * as placedPointTools from './placedPointTools'
import * as pointTools from './pointTools'
import * as polygonTools from './polygonTools'
import * as protocolTool from './protocolTool'
import * as protractorTools from './protractorTools'
import * as sliderTools from './sliderTools'
import * as styleTools from './styleTools'
import * as surfaceTools from './surfaceTools'
import type { Tool } from './Tool'
import * as transformTools from './transformTools'
import * as viewTools from './viewTools'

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
  macroTools,
  transformTools,
  protractorTools,
  editTools,
  numberTools,
  matrixTools,
  measureTools,
  surfaceTools,
  locusTools,
  viewTools,
  protocolTool,
  styleTools,
  orderTools,
  linkTools,
  flagTools,
  copyTools,
  constructionTools,
  creationTools,
  displayTools,
  frameTools,
  functionTools,
  sliderTools,
  instrumentTools,
]

/**
 * The shape is judged by two property names alone. `in` throws on primitives, so the tests before
 * it have to come first.
 */
const isTool = (value: unknown): value is Tool =>
  typeof value === 'object' && value !== null && 'run' in value && 'at' in value

/**
 * An export may be one tool or an array of them, as `flat()` opens one level.
 */
export const tools: readonly Tool[] = files
  .flatMap((file): unknown[] => Object.values(file).flat())
  .filter(isTool)

/**
 * Of two tools with one name the later wins here, while `tools` keeps both.
 */
export const toolByName: ReadonlyMap<string, Tool> = new Map(tools.map(tool => [tool.name, tool]))
