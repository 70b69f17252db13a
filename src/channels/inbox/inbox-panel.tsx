import { useMemo } from 'react'
import { inboxRecords } from '#modules/inbox/records.ts'
import { readStateRecords } from '#modules/read-state/records.ts'
import { toastFailure, useNetwork } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { inboxItemPath } from '#src/navigation/thread-paths.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { useWorkerAuthor } from '#src/people/looks/worker-author.tsx'
import { useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { useDirectChats } from '#src/places/directory/use-direct-chats.ts'
import { useMyServers } from '#src/places/directory/use-my-servers.ts'
import { markPlaceRead } from '#src/places/unread/mark-place-read.ts'
import { useDmNotices } from '#src/places/unread/use-dm-notices.ts'
import { useInboxOpenCount } from '#src/places/unread/use-inbox-signal.ts'
import { useMarkRead } from '#src/places/unread/use-mark-read.ts'
import { useMessages } from '../messages/use-messages.ts'
import { spokenAuthor } from '../side-panels/message-card.tsx'
import { AttentionFeed } from './attention-feed.tsx'
import { type InboxTarget, mentionRows, unnoticedMentions, unreadRows } from './inbox-rows.ts'
import { type InboxTab, InboxTabs } from './inbox-tabs.tsx'

type PanelProps = {
  readonly tab: InboxTab
  readonly onTabChange: (tab: InboxTab) => void
  readonly onClose: () => void
  readonly onOpen: (target: InboxTarget) => void
}

/** The inbox of the signed-in person, from all their servers and chats. */
export function InboxPanel({ tab, onTabChange, onClose, onOpen }: PanelProps) {
  const inbox = useNativeView(inboxRecords, 'mine', { state: 'open', limit: 100 })
  const { data: noticed, error: unnoticed } = useNativeView(readStateRecords, 'notices', {})
  const notices = noticed?.items ?? (unnoticed && NONE)
  const [servers, unread, chats, channels] = [useMyServers(), useDmNotices(), useDirectChats(), useAllChannels()]
  const { client } = useModulesConnection()
  const markRead = useMarkRead()
  const openCount = useInboxOpenCount() ?? 0
  const navigate = useNavigateTo()
  const authorOf = useRowAuthor()

  const listed = inbox.data?.items
  const { messages = NO_MESSAGES, isLoading: areAuthorsLoading } = useMessages(
    useMemo(() => (listed && notices ? unnoticedMentions(listed, notices) : []), [listed, notices]),
  )
  const named = useMemo(() => {
    if (!listed || !notices || areAuthorsLoading) return undefined
    const sources = { notices, messages, channels: channels.data ?? NONE, chats: chats.data ?? NONE, authorOf }
    return mentionRows(listed, sources)
  }, [listed, notices, messages, areAuthorsLoading, channels.data, chats.data, authorOf])
  const mentions = useLastAnswer(named)
  const unreads = useMemo(() => {
    if (!unread.data || !servers.items || !chats.data) return undefined
    return unreadRows(unread.data, { servers: servers.items, chats: chats.data, authorOf })
  }, [unread.data, servers.items, chats.data, authorOf])

  const failures = [
    { failed: inbox.error !== undefined, retry: inbox.refresh },
    { failed: servers.error !== undefined, retry: servers.refresh },
    { failed: unread.error !== undefined, retry: unread.refetch },
    { failed: chats.error !== undefined, retry: chats.refetch },
  ]
  const retry = () => {
    for (const source of failures) if (source.failed) void source.retry()
    if (channels.error) void channels.refetch()
  }
  const isLoading = unread.fetching || chats.fetching || (!servers.items && !servers.error)
  const open = (key: string) => {
    const row = (tab === 'unreads' ? unreads : mentions)?.find(known => known.key === key)
    if (row) onOpen(row.target)
  }
  return (
    <InboxTabs
      tab={tab}
      onTabChange={onTabChange}
      attentionLabel={openCount > 0 ? `Attention ${openCount}` : 'Attention'}
      attention={
        <AttentionFeed
          onOpen={item => {
            const path = inboxItemPath(item)
            if (!path) return
            navigate(path)
            onClose()
          }}
        />
      }
      mentions={mentions}
      unreads={unreads}
      failed={{
        mentions: inbox.error !== undefined && !inbox.data,
        unreads: !isLoading && !unreads && failures.slice(1).some(({ failed }) => failed),
      }}
      retrying={(unread.fetching && unread.error !== undefined) || (chats.fetching && chats.error !== undefined)}
      offline={!useNetwork()}
      onRetry={retry}
      onOpen={open}
      onMarkRead={room => void toastFailure(markPlaceRead(client, markRead, room))}
    />
  )
}

const NONE: readonly never[] = []
const NO_MESSAGES = new Map<string, never>()

/** A project's worker goes by the name that its message has. */
function useRowAuthor() {
  const memberLook = useMemberLook()
  const workerLook = useWorkerAuthor()
  return useMemo(
    () => (id: string, name: string) => {
      const worker = id ? workerLook(id) : undefined
      return worker ? spokenAuthor(worker, { channel: name }) : memberLook(id, name)
    },
    [memberLook, workerLook],
  )
}
