import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MwCenter, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Separator } from '#design/layout/separator.tsx'
import { Text } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import { accountRecords } from '#modules/account/records.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { messageRecords } from '#modules/message/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { currentProfileId, useNetwork } from '#src/backend/backend.ts'
import type { Outbox } from '#src/outbox/outbox.ts'
import { useNavigateTo, usePathname } from '#src/navigation/navigation.ts'
import { PlainComposer } from './plain-composer.tsx'
import { PlainSignIn } from './plain-sign-in.tsx'
import { useSendQueue, useUnsent } from './send-queue.ts'
import { useViewData } from '#src/backend/modules/view-data.ts'

/** Servers, their channels and the messages of one: all there is until the real screens are. */
export function PlainPage() {
  const [, , serverId, channelId] = usePathname().split('/')
  const me = useViewData(accountRecords, 'get', { id: currentProfileId() ?? '' })
  const servers = useViewData(serverRecords, 'mine', { limit: 100 })?.items
  const server = servers?.find(({ id }) => id === serverId) ?? servers?.[0]
  const list = useViewData(channelRecords, 'list', server && { serverId: server.id })?.items
  const channels = list?.filter(({ kind }) => kind === 'text')
  const channel = channels?.find(({ id }) => id === channelId) ?? channels?.[0]
  const queue = useSendQueue()

  return (
    <MwRow wrap={false} align="stretch" gap={0} grow>
      <MwStack as="nav" gap={4} padding={3} aria-label="Places" className={stylex.props(styles.side).className}>
        <Text muted>{me && (me.isGuest ? `${me.name} (guest)` : (me.displayName ?? me.name))}</Text>
        <Choices label="Servers" items={servers} chosen={server?.id} path="/channels" />
        <Choices label="Channels" items={channels} chosen={channel?.id} path={`/channels/${server?.id}`} />
        {me?.isGuest && <PlainSignIn />}
      </MwStack>
      {channel && <Conversation key={channel.id} {...channel} queue={queue} />}
      {servers?.length === 0 && <MwCenter grow>You're in no server yet.</MwCenter>}
    </MwRow>
  )
}

type Named = { readonly id: string; readonly name: string }
type ChoicesProps = {
  readonly label: string
  readonly items?: readonly Named[]
  readonly chosen?: string
  path: string
}

function Choices({ label, items = [], chosen, path }: ChoicesProps) {
  const navigateTo = useNavigateTo()
  if (items.length === 0) return null
  return (
    <MwStack gap="0.5">
      <Text as="h2" variant="metadata" muted>
        {label}
      </Text>
      {items.map(({ id, name }) => {
        const go = () => navigateTo(`${path}/${id}`)
        return (
          <Button key={id} variant="ghost" size="small" align="start" aria-pressed={id === chosen} onClick={go}>
            {name}
          </Button>
        )
      })}
    </MwStack>
  )
}

function Conversation({ id, name, queue }: Named & { readonly queue: Outbox }) {
  const placeId = `channel:${id}`
  const rows = useViewData(messageRecords, 'list', { placeId, limit: 50 })?.items ?? []
  const messages = rows.flatMap(row => (row.type === 'message' ? row.message : []))
  const unsent = useUnsent(queue, id, messages)
  const isOnline = useNetwork()

  return (
    <MwStack as="main" gap={0} grow className={stylex.props(styles.conversation).className}>
      <MwHeading level="h1" className={stylex.props(styles.header).className}>{`# ${name}`}</MwHeading>
      <Separator />
      <div {...stylex.props(styles.scroller)}>
        <MwStack as="ol" gap={3} padding={4} aria-label="Messages">
          {messages.map(message => (
            <li key={message.id}>
              <Text variant="itemTitle">{message.authorName}</Text>{' '}
              <Time dateTime={message.at}>{clock.format(new Date(message.at))}</Time>
              <Words>{message.text}</Words>
            </li>
          ))}
          {unsent.map(({ key, payload, problem }) => (
            <li key={key} {...stylex.props(styles.unsent)}>
              <Words>{String(payload.text)}</Words>
              {problem && <Button size="small" onClick={() => queue.discard(key)}>{`${problem} Discard`}</Button>}
            </li>
          ))}
        </MwStack>
      </div>
      {!isOnline && (
        <Text as="p" role="status" variant="metadata" muted className={stylex.props(styles.notice).className}>
          Reconnecting. What you write is sent when the connection is back.
        </Text>
      )}
      <PlainComposer label={`Message #${name}`} onSend={text => queue.add(id, { placeId, text })} />
    </MwStack>
  )
}

const Words = ({ children }: { readonly children: string }) => (
  <Text as="p" variant="conversation" className={stylex.props(styles.words).className}>
    {children}
  </Text>
)

const clock = new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' })

const styles = stylex.create({
  side: {
    backgroundColor: colorTokens.backgroundSidebar,
    flexShrink: 0,
    overflowY: 'auto',
    width: dimensionTokens.widthSidebarMinimum,
  },
  conversation: { backgroundColor: colorTokens.backgroundContent },
  header: { paddingBlock: spaceTokens.size3, paddingInline: spaceTokens.size4 },
  // Reversed, it stands at its end and stays there.
  scroller: { display: 'flex', flexDirection: 'column-reverse', flexGrow: 1, minHeight: 0, overflowY: 'auto' },
  words: { whiteSpace: 'pre-wrap' },
  unsent: { color: colorTokens.textMuted },
  notice: { paddingBlockEnd: spaceTokens.size2, paddingInline: spaceTokens.size4 },
})
