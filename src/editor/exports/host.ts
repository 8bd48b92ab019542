import { download } from '../../kernel/base/dom'

/** Takes what leaves the editor as a file. */
export interface Host {
  /** Whether it asks itself where a file goes, and under what name. */
  readonly asksName: boolean
  save(name: string, content: Blob): Promise<void>
}

/** Files go to the browser's downloads. */
export const browserHost: Host = {
  asksName: false,
  async save(name, content) {
    download(name, content)
  },
}
