/*
 * Types the plain JavaScript browser finder for TypeScript code that imports it.
 */
import type { LaunchOptions } from 'playwright-core'

export function findBrowser(): string | null
export function launchOptions(): LaunchOptions
