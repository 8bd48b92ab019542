/*
 * Runs the dialog chooser on Linux against small shell scripts that echo their own name and
 * arguments as the chosen path, so each result shows the command line that was built. A temporary
 * folder is the whole PATH, so only what the test puts there can be found.
 */
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { chooseFile } from './fileDialogs'

test.runIf(process.platform === 'linux')(
  'the dialog that is installed is asked for figures, where they are',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
    // Registered before the first expectation, so a failing one still gets its clean-up.
    onTestFinished(() => {
      vi.unstubAllEnvs()
      rmSync(folder, { recursive: true })
    })
    vi.stubEnv('PATH', folder)
    const filters = [{ name: 'Figures', patterns: ['*.kvf', '*.txt'] }]
    const choose = (path: string, saves: boolean) =>
      chooseFile({ title: 'Lesson', filters, path, saves }, new AbortController().signal)
    // Has to come before the loop: the folder is still empty, so no dialog program is found.
    await expect(choose('/home/ada', false)).rejects.toThrow('must be installed')

    const asked: (string | null)[] = []
    // The preferred one comes last: it takes the place of the other.
    for (const name of ['kdialog', 'zenity']) {
      const program = join(folder, name)
      // Gives what it is asked for as the chosen file.
      writeFileSync(program, `#!/bin/sh\necho "${name} $*"`)
      chmodSync(program, 0o755)
      // In the second round kdialog is still there, so zenity's answers prove which one wins.
      asked.push(await choose('/home/ada', false), await choose('/home/ada/a.kvf', true))
    }
    expect(asked).toEqual([
      'kdialog --title Lesson --getopenfilename /home/ada Figures (*.kvf *.txt)',
      'kdialog --title Lesson --getsavefilename /home/ada/a.kvf Figures (*.kvf *.txt)',
      'zenity --file-selection --title=Lesson --filename=/home/ada/ --file-filter=Figures | *.kvf *.txt',
      'zenity --file-selection --title=Lesson --filename=/home/ada/a.kvf --save --confirm-overwrite --file-filter=Figures | *.kvf *.txt',
    ])
  },
)
