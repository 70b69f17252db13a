import { session as webSessions } from 'electron'
import {
  blocksInfrastructureDownloadRedirect,
  failInfrastructureDownload,
  failInfrastructureDownloadResponse,
} from '../infrastructure-download.ts'
import type { DesktopSession } from '../session.ts'

type Asking = { readonly frame?: { readonly url: string } | null }

/** Adds the signed-in person's token to what the application's own pages ask of the backend. */
export function installAuth(
  backend: string,
  { pageToken }: Pick<DesktopSession, 'pageToken'>,
  isApp: (url: string) => boolean,
) {
  // The platform keeps one listener for each of these events, so nobody else may set them.
  const { webRequest } = webSessions.defaultSession
  const urls = [`${backend}/*`, `${backend.replace(/^http/, 'ws')}/*`]
  webRequest.onBeforeSendHeaders({ urls }, (details, answer) => {
    const { requestHeaders } = details
    if (!carriesToken(details, isApp)) return answer({ requestHeaders })
    pageToken().then(
      token => answer({ requestHeaders: token ? authorized(requestHeaders, token) : requestHeaders }),
      () => answer({ cancel: true }),
    )
  })

  const files = { urls: [`${backend}/api/infrastructure/files*`] }
  webRequest.onErrorOccurred(files, ({ url, error }) => failInfrastructureDownload(url, error))
  webRequest.onHeadersReceived(files, ({ url, statusCode, responseHeaders = {} }, answer) => {
    const [, kinds] = Object.entries(responseHeaders).find(([name]) => name.toLowerCase() === FAILURE_HEADER) ?? []
    failInfrastructureDownloadResponse(url, statusCode, kinds?.[0])
    answer({ cancel: statusCode >= 400 || blocksInfrastructureDownloadRedirect(backend, url, statusCode) })
  })
}

/** What no frame asks for, such as the main process, goes without. */
export const carriesToken = ({ frame }: Asking, isApp: (url: string) => boolean): boolean => isApp(frame?.url ?? '')

const FAILURE_HEADER = 'x-infrastructure-transfer-error'

function authorized(headers: Record<string, string>, token: string): Record<string, string> {
  const others = Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'authorization')
  return { ...Object.fromEntries(others), Authorization: `Bearer ${token}` }
}
