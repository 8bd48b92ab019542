/*
 * Turns a request for a file, or a text to be read, into a command line for one of the system's
 * dialog programs, and runs it as a child process. Small builders describe the command as data,
 * and `run` executes it and folds the outcome into a path, null for no choice, or undefined for a
 * program that isn't installed. The two exported functions try the candidates for the current
 * platform in order and stop at the first that doesn't yield undefined.
 */
import { execFile } from 'node:child_process'
import { basename, dirname } from 'node:path'
import type { FileDialog } from '../Runtime'
import { system32 } from './system32'

interface Command {
  readonly program: string
  readonly args: readonly string[]
  /** What scripts are given by name: nothing that a figure says becomes part of one. */
  readonly env?: Readonly<Record<string, string>>
}

const zenity = ({ title, filters, path, saves }: FileDialog): Command => ({
  program: 'zenity',
  args: [
    '--file-selection',
    `--title=${title}`,
    // A folder is entered only with a stroke at its end.
    `--filename=${saves ? path : `${path}/`}`,
    ...(saves ? ['--save', '--confirm-overwrite'] : []),
    ...filters.map(({ name, patterns }) => `--file-filter=${name} | ${patterns.join(' ')}`),
  ],
})

/**
 * Unlike zenity, which gets an option for each filter, kdialog gets them in one argument, a line
 * for each, such as `Pictures (*.png *.svg)`.
 */
const kdialog = ({ title, filters, path, saves }: FileDialog): Command => ({
  program: 'kdialog',
  args: [
    ...['--title', title, saves ? '--getsavefilename' : '--getopenfilename', path],
    filters.map(({ name, patterns }) => `${name} (${patterns.join(' ')})`).join('\n'),
  ],
})

/**
 * An empty `theName` selects the dialog for an existing file. Error -128 is how AppleScript
 * reports a cancelled dialog; the empty string returned for it becomes null in `run`.
 */
const appleScript = `on run {theTitle, thePlace, theName, theTypes}
  set AppleScript's text item delimiters to " "
  try
    if theName is "" then
      set theFile to choose file with prompt theTitle of type (text items of theTypes) default location (POSIX file thePlace)
    else
      set theFile to choose file name with prompt theTitle default name theName default location (POSIX file thePlace)
    end if
    return POSIX path of theFile
  on error number -128
    return ""
  end try
end run`

const alertScript = `on run {theText}
  display alert theText
end run`

const osascript = ({ title, filters, path, saves }: FileDialog): Command => {
  // Cuts the leading `*.`, so `*.kvf` becomes `kvf`. The first filter alone counts here, and there
  // must be one.
  const extensions = filters[0].patterns.map(pattern => pattern.slice(2)).join(' ')
  // Saving to `/a/b.kvf` gives `/a` and `b.kvf`; opening passes the folder and an empty name,
  // which the script tests.
  const place = saves ? [dirname(path), basename(path)] : [path, '']
  return { program: 'osascript', args: ['-e', appleScript, title, ...place, extensions] }
}

/**
 * The output is set to UTF-8 because `execFile` decodes it so, and accented letters in a path
 * would be garbled otherwise. A cancelled dialog writes nothing. The topmost owner keeps the
 * dialog in front of other windows.
 */
const powerShellScript = `
[Console]::OutputEncoding = [Text.Encoding]::UTF8
Add-Type -AssemblyName System.Windows.Forms
$dialog = New-Object "System.Windows.Forms.$env:KVX_DIALOG"
$dialog.Title = $env:KVX_TITLE
$dialog.Filter = $env:KVX_FILTER
$dialog.InitialDirectory = $env:KVX_FOLDER
$dialog.FileName = $env:KVX_NAME
$owner = New-Object System.Windows.Forms.Form -Property @{ TopMost = $true }
if ($dialog.ShowDialog($owner) -eq 'OK') { [Console]::Write($dialog.FileName) }`

const messageScript = `
Add-Type -AssemblyName System.Windows.Forms
[void][System.Windows.Forms.MessageBox]::Show($env:KVX_TEXT, 'Korvantix')`

const powerShellProgram = `${system32}\\WindowsPowerShell\\v1.0\\powershell.exe`

/**
 * Windows Forms needs a single-threaded apartment for its file dialogs, hence `-STA`. The filter
 * alternates names and patterns: `Pictures|*.png;*.svg|Pages|*.html`.
 */
const powerShell = ({ title, filters, path, saves }: FileDialog): Command => ({
  program: powerShellProgram,
  args: ['-NoProfile', '-STA', '-Command', powerShellScript],
  env: {
    KVX_DIALOG: saves ? 'SaveFileDialog' : 'OpenFileDialog',
    KVX_TITLE: title,
    KVX_FILTER: filters.map(({ name, patterns }) => `${name}|${patterns.join(';')}`).join('|'),
    KVX_FOLDER: saves ? dirname(path) : path,
    KVX_NAME: saves ? basename(path) : '',
  },
})

/** The dialogs of each system, the preferred first. */
const dialogs: Partial<Record<NodeJS.Platform, readonly ((dialog: FileDialog) => Command)[]>> = {
  darwin: [osascript],
  win32: [powerShell],
}

/** The path that a dialog has given; undefined when the system has no such dialog. */
function run({ program, args, env }: Command, signal: AbortSignal) {
  return new Promise<string | null | undefined>((resolve, reject) => {
    // `env` replaces the whole environment of the child, so the present one is spread in first;
    // without it PATH would be lost.
    const options = { env: { ...process.env, ...env }, signal }
    execFile(program, args, options, (error, stdout, stderr) => {
      const path = stdout.replace(/\r?\n$/, '')
      // Success with empty output counts as a cancelled dialog. Exit code 1 is what zenity and
      // kdialog give for the same, and an aborted or killed process is treated alike; other
      // failures reject with what the program wrote to stderr.
      if (!error) resolve(path === '' ? null : path)
      else if (error.code === 'ENOENT') resolve(undefined)
      else if (signal.aborted || error.signal || error.code === 1) resolve(null)
      else reject(new Error(`${program}: ${stderr.trim() || error.message}`))
    })
  })
}

/** The same for what is only to be read. */
const messages: Partial<Record<NodeJS.Platform, readonly ((text: string) => Command)[]>> = {
  linux: [
    text => ({ program: 'zenity', args: ['--error', '--no-markup', `--text=${text}`] }),
    text => ({ program: 'kdialog', args: ['--error', text] }),
  ],
  darwin: [text => ({ program: 'osascript', args: ['-e', alertScript, text] })],
  win32: [
    text => ({
      program: powerShellProgram,
      args: ['-NoProfile', '-STA', '-Command', messageScript],
      env: { KVX_TEXT: text },
    }),
  ],
}

/** Says something in a window of the system's. */
export async function say(text: string): Promise<void> {
  for (const command of messages[process.platform] ?? [])
    if ((await run(command(text), new AbortController().signal)) !== undefined) return
}

/** Asks for a file as other programs of the system do. The signal takes the question back. */
export async function chooseFile(dialog: FileDialog, signal: AbortSignal): Promise<string | null> {
  for (const command of dialogs[process.platform] ?? [zenity, kdialog]) {
    const path = await run(command(dialog), signal)
    // Null is an answer too: the user has cancelled, and a second program must not ask again.
    if (path !== undefined) return path
  }
  throw new Error('zenity or kdialog must be installed')
}
