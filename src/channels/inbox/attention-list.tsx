import * as stylex from '@stylexjs/stylex'
import { Button, QuietButton } from '#design/button/button.tsx'
import { MwButtonSpinner, restingIcon } from '#design/button/button-spinner.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { onItemKey } from '#design/items/item-keys.ts'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemIcon, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { Note } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import type { Item as InboxItem } from '#modules/inbox/data.ts'
import { toPlainText } from '#src/lib/markdown/plain-text.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'

const kinds: Readonly<Record<InboxItem['kind'], { readonly icon: IconName; readonly step: string }>> = {
  ask: { icon: 'help', step: 'Waiting on you' },
  threadReady: { icon: 'eye', step: 'Ready for review' },
  threadStuck: { icon: 'warning', step: 'Stuck' },
  card: { icon: 'inbox', step: 'Card for you' },
  mention: { icon: 'inbox', step: 'Mentioned you' },
}

type ListProps = {
  readonly items: readonly InboxItem[]
  /** How many there are, listed or not. */
  readonly total?: number
  readonly now: Date
  readonly timeZone?: string
  readonly onOpen: (item: InboxItem) => void
  /** Its button waits for the promise, as does the one for all. */
  readonly onClear: (item: InboxItem) => unknown
  readonly onClearAll: () => unknown
}

/** What waits for the person, until it is done or cleared. */
export function AttentionList({ items, total = items.length, now, timeZone, onOpen, onClear, onClearAll }: ListProps) {
  if (items.length === 0) return <EmptyState icon="check" title="Nothing needs you right now." />
  return (
    <MwStack gap={2}>
      <MwItemGroup aria-label="What needs you">
        {items.map(item => {
          const { icon, step } = kinds[item.kind]
          // What was said has marks, and other titles have none.
          const title = item.kind === 'mention' ? toPlainText(item.title) : item.title
          const { dateTime, label, full } = formatWhen(item.at, now, timeZone)
          return (
            <Item key={item.key} size="small" onKeyDown={event => onItemKey(event, { e: () => onClear(item) })}>
              <ItemIcon name={icon} />
              <MwItemContent>
                <MwItemTitle wrap>
                  <LinkButton onClick={() => onOpen(item)}>{title}</LinkButton>
                </MwItemTitle>
                <MwItemDescription>
                  {step} ·{' '}
                  <Time dateTime={dateTime} full={full}>
                    {label}
                  </Time>
                </MwItemDescription>
              </MwItemContent>
              <MwItemActions>
                <Button
                  variant="ghost"
                  tone="muted"
                  size="icon-small"
                  aria-label={`Clear ${title}`}
                  title="Clear"
                  onClick={() => onClear(item)}
                >
                  <MwButtonSpinner />
                  <MwIcon name="close" size="small" className={restingIcon} />
                </Button>
              </MwItemActions>
            </Item>
          )
        })}
      </MwItemGroup>
      {total > items.length && (
        <Note>{`The newest ${items.length} of ${total}. Older ones follow as you clear these.`}</Note>
      )}
      <QuietButton data-agent-confirm="Clears your whole inbox" onClick={onClearAll} {...stylex.props(styles.all)}>
        <MwButtonSpinner />
        Clear all
      </QuietButton>
    </MwStack>
  )
}

const styles = stylex.create({
  all: { alignSelf: 'center' },
})
