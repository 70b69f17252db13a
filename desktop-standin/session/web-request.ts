import { strict } from '../strict.ts'

type Offered = 'onBeforeSendHeaders' | 'onCompleted' | 'onErrorOccurred' | 'onHeadersReceived'
type Sending = Electron.OnBeforeSendHeadersListenerDetails
type Received = Electron.OnHeadersReceivedListenerDetails
type Completed = Electron.OnCompletedListenerDetails
type Failed = Electron.OnErrorOccurredListenerDetails

type Asked = Pick<Sending, 'initiatorOrigin' | 'method' | 'resourceType' | 'url'> & {
  /** Where the frame is that asks; nothing when none does. */
  readonly asker?: string
}
/** What both hooks hear of a request. */
export type RequestDetails = ReturnType<typeof requestDetails>
type Listener<Details, Answer> = (details: Details, callback: (answer: Answer) => void) => void
type Hook<Details, Answer> = { matches: (url: string) => boolean; listener: Listener<Details, Answer> }

let sending: Hook<Sending, Electron.BeforeSendResponse> | undefined
let received: Hook<Received, Electron.HeadersReceivedResponse> | undefined
let completed: Hook<Completed, never> | undefined
let failed: Hook<Failed, never> | undefined
let requests = 0

/** One listener an event, the last one wins. */
export const webRequest = strict<Pick<Electron.WebRequest, Offered>>('session.webRequest', {
  onBeforeSendHeaders: (...args: unknown[]) => void (sending = hook(args)),
  onHeadersReceived: (...args: unknown[]) => void (received = hook(args)),
  onCompleted: (...args: unknown[]) => void (completed = hook(args)),
  onErrorOccurred: (...args: unknown[]) => void (failed = hook(args)),
})

export const requestDetails = ({ asker, ...asked }: Asked) => ({
  ...asked,
  frame: asker ? ({ url: asker } as Electron.WebFrameMain) : null,
  referrer: '', // pages of the application's own scheme send none
  id: ++requests,
  timestamp: Date.now(),
})

/** The headers that go out, or nothing when the application cancels the request. */
export async function headersToSend(details: RequestDetails, requestHeaders: Record<string, string>) {
  const answer = await ask(sending, { ...details, requestHeaders })
  return answer?.cancel ? undefined : ((answer?.requestHeaders ?? requestHeaders) as Record<string, string>)
}

/** The headers that the page gets, or nothing when the application refuses the answer. */
export async function headersToPassOn(
  details: RequestDetails,
  statusCode: number,
  responseHeaders: Record<string, string[]>,
) {
  const status = { statusCode, statusLine: `HTTP/1.1 ${statusCode}` }
  const answer = await ask(received, { ...details, ...status, responseHeaders })
  return answer?.cancel ? undefined : (answer?.responseHeaders ?? responseHeaders)
}

/** The whole answer has come. */
export function tellCompletion(details: RequestDetails, statusCode: number): void {
  if (!completed?.matches(details.url)) return
  const status = { statusCode, statusLine: `HTTP/1.1 ${statusCode}` }
  completed.listener({ ...details, ...status, fromCache: false, error: 'net::OK' }, () => {})
}

/** Nobody answered, or the connection was lost. */
export function tellFailure(details: RequestDetails): void {
  if (!failed?.matches(details.url)) return
  failed.listener({ ...details, error: 'net::ERR_FAILED', fromCache: false }, () => {})
}

function ask<Details extends { url: string }, Answer>(hook: Hook<Details, Answer> | undefined, details: Details) {
  if (!hook?.matches(details.url)) return undefined
  return new Promise<Answer>(answer => hook.listener(details, answer))
}

function hook<Details, Answer>(args: unknown[]): Hook<Details, Answer> | undefined {
  const listener = args.at(-1) as Listener<Details, Answer> | null
  if (!listener) return undefined
  const { urls } = args.length > 1 ? (args[0] as Electron.WebRequestFilter) : { urls: ['<all_urls>'] }
  const patterns = urls.map(readPattern)
  return { listener, matches: url => patterns.some(pattern => pattern.test(url)) }
}

function readPattern(pattern: string): RegExp {
  const text = pattern.replaceAll(/[.+?^${}()|[\]\\]/g, String.raw`\$&`).replaceAll('*', '.*')
  return new RegExp(pattern === '<all_urls>' ? '' : `^${text}$`)
}
