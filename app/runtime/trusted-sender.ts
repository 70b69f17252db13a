import type { IpcMainInvokeEvent } from 'electron'
import { hasOrigin } from './page-origin.ts'

export type Ours = {
  /** The origin of the application's pages. */
  readonly origin: string
  /** Says whether page contents with this id belong to one of the application's windows. */
  readonly hasWindow: (contentsId: number) => boolean
}

/** Only the page of one of our windows counts: no frame within it, and no page that it went on to. */
export function fromOurWindow({ sender, senderFrame }: IpcMainInvokeEvent, { origin, hasWindow }: Ours): boolean {
  return (
    senderFrame !== null &&
    senderFrame === sender.mainFrame &&
    hasOrigin(senderFrame.url, origin) &&
    hasOrigin(senderFrame.origin, origin) &&
    hasWindow(sender.id)
  )
}
