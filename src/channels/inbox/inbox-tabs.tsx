import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwCenter, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { StaleNotice } from '#design/states/stale-notice.tsx'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { MessageCard } from '../side-panels/message-card.tsx'
import { PanelHeading } from '../side-panels/panel-popover.tsx'
import type { InboxRow } from './inbox-rows.ts'

const TABS = ['mentions', 'unreads', 'attention'] as const
export type InboxTab = (typeof TABS)[number]

type TabsProps = {
  readonly attention?: ReactNode
  readonly attentionLabel?: string
  readonly tab?: InboxTab
  readonly onTabChange?: (tab: InboxTab) => void
  /** Nothing while they load. */
  readonly mentions: readonly InboxRow[] | undefined
  readonly unreads: readonly InboxRow[] | undefined
  readonly failed: { readonly mentions: boolean; readonly unreads: boolean }
  readonly retrying: boolean
  readonly offline: boolean
  readonly onRetry: () => void
  readonly onOpen: (key: string) => void
  readonly onMarkRead: (key: string) => void
}

/** What asks for the person: who named them, what they haven't read, and what waits for them. */
export function InboxTabs(props: TabsProps) {
  const { attention, attentionLabel = 'Attention', mentions, unreads, failed, onOpen, onMarkRead } = props
  const [own, setOwn] = useState<InboxTab>(props.tab ?? 'mentions')
  const { tab = 'mentions', onTabChange } = props
  const choose = (value: string | null) => {
    const chosen = TABS.find(known => known === value)
    if (chosen) (onTabChange ?? setOwn)(chosen)
  }
  return (
    <MwStack padding={3}>
      <Tabs value={onTabChange ? tab : own} onValueChange={choose}>
        <PanelHeading icon="inbox">Inbox</PanelHeading>
        <MwTabsList aria-label="Show" size="small" fill followHover>
          <MwTabsTab value="mentions">Mentions</MwTabsTab>
          <MwTabsTab value="unreads">Unreads</MwTabsTab>
          {attention && (
            <MwTabsTab value="attention" data-attention-tab="">
              {attentionLabel}
            </MwTabsTab>
          )}
        </MwTabsList>
        <MwTabsPanel value="mentions">
          <Rows
            {...props}
            what="your mentions"
            rows={mentions}
            failed={failed.mentions}
            empty={
              <EmptyState
                icon="mention"
                title="No mentions yet"
                description="Messages that @mention you, in any server or DM, show up here."
              />
            }
          />
        </MwTabsPanel>
        <MwTabsPanel value="unreads">
          <Rows
            {...props}
            what="your unreads"
            rows={unreads}
            failed={failed.unreads}
            onOpen={onOpen}
            actionOf={row => <MarkRead row={row} onMark={() => onMarkRead(row.key)} />}
            empty={
              <EmptyState
                icon="check"
                title="All caught up"
                description="Servers and DMs with unread messages show up here."
              />
            }
          />
        </MwTabsPanel>
        {attention && <MwTabsPanel value="attention">{attention}</MwTabsPanel>}
      </Tabs>
    </MwStack>
  )
}

type RowsProps = Pick<TabsProps, 'retrying' | 'offline' | 'onRetry' | 'onOpen'> & {
  readonly what: string
  readonly rows: readonly InboxRow[] | undefined
  readonly failed: boolean
  readonly empty: ReactNode
  readonly actionOf?: (row: InboxRow) => ReactNode
}

function Rows({ what, rows, failed, retrying, offline, onRetry, onOpen, empty, actionOf }: RowsProps) {
  if (!rows) {
    if (failed) return <LoadFailedInline what={what} retrying={retrying} onRetry={onRetry} />
    return (
      <MwCenter padding={6}>
        <Spinner />
      </MwCenter>
    )
  }
  return (
    <MwStack gap={2} {...stylex.props(styles.rows)}>
      {offline && <StaleNotice />}
      {rows.length === 0 && empty}
      {rows.map((row, index) => {
        const { key, author, at, text, channel, dm } = row
        const card = { author, at, text, channel, dm, index }
        return <MessageCard key={key} {...card} onClick={() => onOpen(key)} actions={actionOf?.(row)} />
      })}
    </MwStack>
  )
}

function MarkRead({ row, onMark }: { readonly row: InboxRow; readonly onMark: () => void }) {
  const name = row.dm ? row.author.name : `#${row.channel}`
  return <IconButton icon="check" tone="muted" aria-label={`Mark ${name} read`} title="Mark read" onClick={onMark} />
}

const styles = stylex.create({ rows: { position: 'relative' } })
