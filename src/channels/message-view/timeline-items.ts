import { isBareThinking } from '#src/conversation/bot-reply/reply-text.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { rememberResults } from '../room/remember-results.ts'
import type { ListItem } from './message-list-controllers.ts'
import { rowKeyOf } from './row-rules.ts'

export type MessageItem = ListItem & {
  readonly kind: 'message'
  readonly message: RowMessage
  /** The one above it. */
  readonly previous?: RowMessage
}
/** Messages are missing above the one. */
type GapItem = ListItem & { readonly kind: 'gap'; readonly before: string }
export type TimelineItem = MessageItem | GapItem | (ListItem & { readonly kind: keyof typeof others })

const others = {
  skeleton: { key: '~skeleton', kind: 'skeleton' },
  /** It asks for messages while it is out of sight. */
  older: { key: '~older', kind: 'older', kept: true },
  intro: { key: '~intro', kind: 'intro' },
  catchUp: { key: '~catchup', kind: 'catchUp' },
  newer: { key: '~newer', kind: 'newer', kept: true },
} as const

type Shown = {
  readonly messages: readonly RowMessage[]
  readonly loaded: boolean
  readonly done: boolean
  readonly hasCatchUp: boolean
  readonly hasNewer: boolean
}

/** Makes the rows of a conversation. A message gets the same item again as long as it and the one above it are the same. */
export function createTimelineItems() {
  const remember = rememberResults<RowMessage, MessageItem>()
  return ({ messages, loaded, done, hasCatchUp, hasNewer }: Shown): readonly TimelineItem[] => {
    const items: TimelineItem[] = []
    if (!loaded) items.push(others.skeleton)
    else items.push(done ? others.intro : others.older)
    let previous: RowMessage | undefined
    for (const message of messages) {
      if (isBareThinking(message)) continue
      const { id, isAfterGap = false } = message
      if (isAfterGap) items.push({ key: `~gap ${id}`, kind: 'gap', before: id, kept: true })
      const above = isAfterGap ? undefined : previous
      const make = (): MessageItem => ({ key: rowKeyOf(message), kind: 'message', message, previous: above })
      items.push(remember(message, [above], make))
      previous = message
    }
    if (hasCatchUp) items.push(others.catchUp)
    if (loaded && hasNewer) items.push(others.newer)
    return items
  }
}
