/*
 * Hands a web address to the system's own opener in a detached process, ignoring other schemes.
 */
import { spawn } from 'node:child_process'
import { system32 } from './system32'

const openers: Partial<Record<NodeJS.Platform, readonly string[]>> = {
  darwin: ['open'],
  win32: [`${system32}\\rundll32.exe`, 'url.dll,FileProtocolHandler'],
}

/** Shows a page of the web in the user's own browser. */
export function openOutside(address: string): void {
  if (!/^https?:/.test(address)) return
  const [program, ...args] = openers[process.platform] ?? ['xdg-open']
  const opener = spawn(program, [...args, address], { stdio: 'ignore', detached: true })
  opener.on('error', console.error)
  // Lets this process end without waiting for the opener.
  opener.unref()
}
