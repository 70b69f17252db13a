import { z } from '#core/zod.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'
import { readReceived } from '#src/lib/received-json.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { useAnswer } from './use-answer.ts'

/** What is known of a server by its invite, before one joins. */
export type InvitePreview = z.output<typeof InvitePreview>
const InvitePreview = z.object({
  /** The server's; the code where the backend answers with a page. */
  id: z.string(),
  name: z.string(),
  /** Who made the invite. */
  inviter: z.string(),
  members: z.number(),
  /** The address of a picture. */
  icon: z
    .string()
    .transform(icon => uploadAddress(icon))
    .optional(),
})

/** Null when there is no such invite, or nobody can tell. */
export const fetchInvitePreview = (code: string, signal?: AbortSignal): Promise<InvitePreview | null> =>
  readInvitePreview(code, signal).catch(() => {
    signal?.throwIfAborted()
    return null
  })

/** Fails when nobody can tell, since the invite may be fine. */
async function readInvitePreview(code: string, signal?: AbortSignal): Promise<InvitePreview | null> {
  const answer = await fetchInSession(backendUrl(`/i/${encodeURIComponent(code)}`), {
    headers: { accept: 'application/json, text/html' },
    signal,
  })
  if (answer.status === 404) return null
  if (!answer.ok) throw new Error(`The invite's preview was answered with ${answer.status}`)
  if (answer.headers.get('content-type')?.includes('json'))
    return InvitePreview.nullable().parse(readReceived(await answer.text()))
  return readInvitePage(code, await answer.text())
}

const TITLE = /^(.+?)\s+invited\s+you\s+to\s+join\s+(.+?)\s+on\s+harborloom$/i
const MEMBERS = /^(\d+)\s+member/i

/** The page that others see who open the link. */
function readInvitePage(code: string, page: string): InvitePreview {
  const { head } = new DOMParser().parseFromString(page, 'text/html')
  const meta = (property: string) =>
    head.querySelector<HTMLMetaElement>(`meta[property="${property}" i]`)?.content ?? ''
  const [, inviter = 'Someone', name = 'Server'] = TITLE.exec(meta('og:title').trim()) ?? []
  const [, members = '1'] = MEMBERS.exec(meta('og:description').trim()) ?? []
  return { id: code, name, inviter, members: Number(members) }
}

/** The invite of a code: nothing while it is read, null when there is none. */
export const useInvitePreview = (code: string): InvitePreview | null | undefined =>
  useAnswer(code, signal => readInvitePreview(code, signal))
