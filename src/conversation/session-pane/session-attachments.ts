import type { ComponentType, ReactNode } from 'react'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import type { SessionFile } from '../session/session-items.ts'

/** The files of the message that is being written. */
export type SessionAttachments = {
  /** Shows them above the text. */
  readonly chips: ReactNode
  /** Those that have arrived. */
  readonly files: readonly SessionFile[]
  /** Some are still on their way. */
  readonly busy: boolean
  readonly add: (files: readonly File[]) => void
  /** Hides the files that are being sent. True drops them for good, false shows them again. */
  readonly take: () => (sent: boolean) => void
}

/** Uploads files and draws its children with them. */
export type SessionAttach = ComponentType<{
  /** Where the message is written. */
  readonly place: TextPlace
  readonly children: (attachments: SessionAttachments) => ReactNode
}>

export const noAttachments: SessionAttachments = {
  chips: null,
  files: [],
  busy: false,
  add() {},
  take: () => () => {},
}

/** `sendable`: there is something to send. `ready`: all of it is here. */
export function composerReadiness(text: string, { files, busy }: Pick<SessionAttachments, 'files' | 'busy'>) {
  const sendable = text.trim() !== '' || files.length > 0
  return { sendable, ready: sendable && !busy }
}

/** Sends the files that are here. They show again when that fails. */
export async function sendWithFiles(
  { files, take }: Pick<SessionAttachments, 'files' | 'take'>,
  send: (files: readonly SessionFile[]) => Promise<void>,
): Promise<void> {
  const finish = take()
  try {
    await send(files)
  } catch (error) {
    finish(false)
    throw error
  }
  finish(true)
}
