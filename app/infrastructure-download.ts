import type { DownloadItem, Event, WebContents } from 'electron'
import {
  imageTransferMessages,
  infrastructureTransferDownloadInput,
  isImageTransferFailure,
  type InfrastructureTransferDownload,
} from '#src/lib/infrastructure-image-transfer.ts'

const PATH = '/api/infrastructure/files'
const START_WITHIN_MS = 30_000
/** After this, nobody waits any longer for the answer to a download that was given up. */
const FORGET_AFTER_MS = 60_000

type Pending = {
  readonly contentsId: number
  /** Given up so long ago that the file may be asked for again. */
  readonly isForgotten: () => boolean
  cancel(): void
  fail(message: string): void
}

/** By the address of the file. */
const pending = new Map<string, Pending>()

/** Saves the file through the window's own download handling; done when it is saved. */
export async function downloadInfrastructureFile(
  contents: WebContents,
  backend: string,
  token: string | null,
  input: InfrastructureTransferDownload,
): Promise<void> {
  const address = addressOf(backend, input)
  const { protocol, username, password } = new URL(address)
  if (!/^https?:$/.test(protocol) || username || password || !token || contents.isDestroyed()) {
    throw new Error('Sign in again before downloading this file.')
  }
  const earlier = pending.get(address)
  if (earlier && !earlier.isForgotten()) throw new Error('This file is already downloading.')
  earlier?.fail(CANCELLED)
  await download(contents, address, token)
}

/** Only the window that started a download can cancel it. */
export function cancelInfrastructureDownload(
  contents: WebContents,
  backend: string,
  input: InfrastructureTransferDownload,
): void {
  const started = pending.get(addressOf(backend, input))
  if (started?.contentsId === contents.id) started.cancel()
}

/** Tells the waiting download why the backend refused it. */
export function failInfrastructureDownloadResponse(address: string, status: number, kind?: string): void {
  if (status >= 300) pending.get(address)?.fail(refusalOf(status, kind))
}

/** Frees a file whose request came to nothing. A request that we ended ourselves has been told already. */
export function failInfrastructureDownload(address: string, error: string): void {
  if (!OWN_END.test(error)) pending.get(address)?.fail(INTERRUPTED)
}

/** The backend answers with the file itself. Wherever else it led, the token would go along. */
export function blocksInfrastructureDownloadRedirect(backend: string, address: string, status: number): boolean {
  const { origin, pathname } = new URL(address)
  return status >= 300 && status < 400 && origin === new URL(backend).origin && pathname === PATH
}

function download(contents: WebContents, address: string, token: string): Promise<void> {
  const { id, session } = contents
  return new Promise((resolve, reject) => {
    let state: 'waiting' | 'given up' | 'forgotten' = 'waiting'
    let taken: DownloadItem | undefined
    let timer = setTimeout(giveUp, START_WITHIN_MS, LATE)

    const entry: Pending = {
      contentsId: id,
      isForgotten: () => state === 'forgotten',
      cancel: () => giveUp(CANCELLED),
      fail,
    }
    pending.set(address, entry)
    session.on('will-download', consider)
    contents.once('destroyed', closed)
    try {
      contents.downloadURL(address, { headers: { Authorization: `Bearer ${token}` } })
    } catch {
      fail('Couldn’t start this download. Try again.')
    }

    function consider(event: Event, item: DownloadItem, from?: WebContents) {
      const chain = item.getURLChain()
      // Of a window that is gone, the platform names none.
      if (chain[0] !== address || (from ? from.id !== id : state === 'waiting')) return
      if (state !== 'waiting' || chain.length > 1 || !ATTACHMENT.test(item.getContentDisposition().trim())) {
        event.preventDefault()
        return fail('The server did not return the requested file. Sign in again and retry.')
      }
      taken = item
      clearTimeout(timer)
      session.off('will-download', consider)
      item.once('done', (_event, result) => {
        if (result === 'cancelled') return fail(CANCELLED)
        if (result === 'interrupted') return fail(INTERRUPTED)
        end()
        resolve()
      })
    }

    /** The caller is free at once, but an answer may still come, and must not be saved. */
    function giveUp(message: string) {
      if (state !== 'waiting') return
      reject(new Error(message))
      if (taken) {
        taken.cancel()
        return end()
      }
      clearTimeout(timer)
      state = 'given up'
      timer = setTimeout(() => (state = 'forgotten'), FORGET_AFTER_MS)
    }

    function closed() {
      giveUp('The window closed before the download finished.')
    }

    function fail(message: string) {
      end()
      reject(new Error(message))
    }

    function end() {
      clearTimeout(timer)
      session.off('will-download', consider)
      contents.off('destroyed', closed)
      if (pending.get(address) === entry) pending.delete(address)
    }
  })
}

const CANCELLED = imageTransferMessages.cancelled
const INTERRUPTED = 'Couldn’t download this file. Try again.'
const LATE = 'The download did not start in time. Any late response will be cancelled.'
const OWN_END = /ERR_(ABORTED|BLOCKED_BY_CLIENT)$/
const ATTACHMENT = /^attachment(;|$)/i

const addressOf = (backend: string, input: InfrastructureTransferDownload): string =>
  new URL(`${backend}${PATH}?${new URLSearchParams(infrastructureTransferDownloadInput.parse(input))}`).href

function refusalOf(status: number, kind?: string): string {
  if (status < 400) return imageTransferMessages.redirected
  return isImageTransferFailure(kind)
    ? imageTransferMessages[kind]
    : 'Couldn’t download this file. Refresh and try again.'
}
