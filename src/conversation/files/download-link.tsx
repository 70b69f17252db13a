import type { ComponentProps, MouseEvent } from 'react'
import { toastFailure } from '#src/backend/failure-message.ts'
import { refuseWebPage } from '#src/lib/fetch-preview.ts'
import { mayBeWebPage } from '#src/lib/file-kinds.ts'
import { saveBlob } from '#src/lib/save-blob.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'

type DownloadLinkProps = Omit<ComponentProps<'a'>, 'href' | 'download'> & {
  readonly url: string
  readonly name: string
}

/**
 * Saves a file under its name. A browser ignores the name of a link to another origin, such as the backend's on the
 * desktop, and would leave the page without the person's session: the bytes are fetched here instead.
 */
export function DownloadLink({ url, name, onClick, ...rest }: DownloadLinkProps) {
  const handleClick = (event: MouseEvent<HTMLAnchorElement>) => {
    onClick?.(event)
    if (event.defaultPrevented || URL.parse(url, location.href)?.host === location.host) return
    event.preventDefault()
    void toastFailure(saveFile(url, name), 'Couldn’t download this file.')
  }
  return <a {...rest} href={url} download={name} rel="noopener noreferrer" onClick={handleClick} />
}

export async function saveFile(url: string, name: string): Promise<void> {
  // Of a picture that it shows, the browser keeps an answer that pages may not read.
  const response = await fetchInSession(url, { credentials: 'include', cache: 'reload' })
  if (!response.ok) throw new Error(`Couldn’t download this file (${response.status}).`)
  if (!mayBeWebPage(name)) refuseWebPage(response)
  saveBlob(await response.blob(), name)
}
