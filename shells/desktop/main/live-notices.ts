import { z } from '#core/zod.ts'
import { durableStreamsTransport } from '#live/durable-streams-transport.ts'
import { Called, Cancelled, Here } from '#modules/computer/data.ts'
import { whileSignedIn } from '#src/lib/session-answer.ts'

/** What the backend tells a computer while it waits. Without `deviceId` it concerns all of the person's computers. */
export type LiveNotice =
  | { readonly kind: 'reconnected' }
  | { readonly kind: 'called'; readonly deviceId?: string }
  | { readonly kind: 'cancelled'; readonly deviceId?: string; readonly ids: readonly string[] }
  | {
      readonly kind: 'folders'
      readonly deviceId: string
      readonly folders: readonly string[]
      readonly updatedAt: string
    }

export type LiveSource = {
  readonly baseUrl: string
  readonly token: string
  readonly fetch?: (url: string, request: RequestInit) => Promise<Response>
}

/** Follows what happens to a person's computers. */
export function openZulSubscription(
  { baseUrl, token, fetch: send = fetch }: LiveSource,
  ownerId: string,
  onNotice: (notice: LiveNotice) => void,
): { close(): void } {
  const topic = `members:${ownerId}:computers`
  let isLost = false
  const transport = durableStreamsTransport({
    baseUrl,
    fetch: whileSignedIn(send),
    headers: { authorization: `Bearer ${token}` },
    scopeForTopic: asked => (asked === topic ? `/streams/user/${encodeURIComponent(ownerId)}` : undefined),
    onStatusChange(isConnected) {
      if (isConnected && isLost) onNotice({ kind: 'reconnected' })
      isLost = !isConnected
    },
  })
  void transport.subscribe(topic, item => {
    const notice = parseLiveNotice(item)
    if (notice) onNotice(notice)
  })
  return { close: () => transport.reset() }
}

const LiveEvent = z.object({ name: z.string().optional(), event: z.string().optional(), payload: z.unknown() })

export function parseLiveNotice(item: unknown): LiveNotice | undefined {
  const live = LiveEvent.safeParse(item).data
  const event = live?.event ?? live?.name ?? ''
  switch (event.replace(/^computer\./, '')) {
    case 'called': {
      const called = Called.safeParse(live?.payload).data
      return called && { kind: 'called', deviceId: called.deviceId }
    }
    case 'cancelled': {
      const cancelled = Cancelled.safeParse(live?.payload).data
      return cancelled && { kind: 'cancelled', deviceId: cancelled.deviceId, ids: cancelled.ids }
    }
    case 'changed':
    case 'connected': {
      const here = Here.safeParse(live?.payload).data
      return here && { kind: 'folders', deviceId: here.id, folders: here.folders, updatedAt: here.updatedAt }
    }
  }
  return undefined
}
