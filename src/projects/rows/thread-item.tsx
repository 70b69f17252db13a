import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { spinning } from '#design/styles/motion-styles.ts'
import { stretchedStyles } from '#design/styles/stretched-styles.ts'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Time } from '#design/type/time.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { useClock } from '#src/lib/time/clock.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { formatDateTime, formatRelativeTime } from '#src/lib/time/format-time.ts'
import { projectLinkWords } from './project-words.ts'
import { PullChips } from './pull-chips.tsx'
import { threadItemMarker } from './thread-item.stylex.ts'
import type { WorkRow } from './work-rows.ts'

/** What opens a thread, as long as the project has it. */
export type ThreadOpener = (threadId: string) => (() => void) | undefined

export type ThreadAction = { readonly label: string; readonly onSelect: () => void }

type ProjectThreadItemProps = {
  readonly thread: WorkRow
  /** With it, the whole row can be pressed. */
  readonly onOpen?: () => void
  readonly actions?: readonly ThreadAction[]
  /** Stands at the end of a row that isn't a button. */
  readonly link?: ReactNode
}

/** A thread of a project in a list. */
export function ProjectThreadItem({ thread, onOpen, actions = [], link }: ProjectThreadItemProps) {
  const { title, pulls } = thread
  const hasMenu = actions.length > 0
  return (
    <div>
      <div {...stylex.props(styles.item, threadItemMarker)}>
        <Item interactive={onOpen !== undefined} className={hasMenu ? rowWithMenu : row}>
          <ThreadFacts thread={thread} hasMenu={hasMenu} onOpen={onOpen} />
          {!onOpen && link}
        </Item>
        {hasMenu && <ThreadMenu title={title} actions={actions} />}
      </div>
      {pulls.length > 0 && <PullChips pulls={pulls} />}
    </div>
  )
}

type FactsProps = Pick<ProjectThreadItemProps, 'thread' | 'onOpen'> & { readonly hasMenu: boolean }

function ThreadFacts({ thread, hasMenu, onOpen }: FactsProps) {
  const { title, state, last, at, unread } = thread
  const { name, look } = stateIcon(thread)
  const age = useClock(() => formatRelativeTime(at))
  const notes = notesOf(thread)
  const isQuiet = state === 'Resolved' || state === 'Idle'
  return (
    <>
      <MwItemMedia {...stylex.props(styles.media)}>
        <MwIcon name={name} {...stylex.props(look && looks[look], name === 'spinner' && spinning)} />
      </MwItemMedia>
      <MwItemContent>
        <MwItemTitle wrap className={isQuiet ? muted : undefined}>
          {onOpen ? (
            // Inside of a button, screen readers couldn't read what else the row says.
            <ButtonRoot
              aria-label={projectLinkWords.openThread(title)}
              data-opens-thread={thread.id}
              onClick={onOpen}
              {...stylex.props(stretchedStyles.over)}
            >
              {title}
            </ButtonRoot>
          ) : (
            title
          )}
        </MwItemTitle>
        {last && <MwItemDescription wrap>{last}</MwItemDescription>}
        {notes.length > 0 && (
          <MwItemDescription {...stylex.props(styles.noteLine)}>
            {notes.map(({ icon, text }) => (
              <span key={icon} {...stylex.props(styles.note)}>
                <MwIcon name={icon} size="small" />
                <span {...stylex.props(styles.noteText)}>{text}</span>
              </span>
            ))}
          </MwItemDescription>
        )}
      </MwItemContent>
      <MwItemActions {...stylex.props(styles.end)}>
        <Time
          dateTime={new Date(at).toISOString()}
          title={formatDateTime(at)}
          className={hasMenu ? givingWay : undefined}
        >
          {age}
        </Time>
        {unread && <UnreadDot label="New activity" />}
      </MwItemActions>
    </>
  )
}

/** Shows while somebody is at the row, in the place of its time. */
const ThreadMenu = ({ title, actions }: { readonly title: string; readonly actions: readonly ThreadAction[] }) => (
  <MenuRoot>
    <MenuTrigger render={<IconButton icon="more" aria-label={`More for ${title}`} className={menuButton} />} />
    <MwMenuContent align="end">
      {actions.map(({ label, onSelect }) => (
        <MwMenuItem key={label} onSelect={onSelect}>
          {label}
        </MwMenuItem>
      ))}
    </MwMenuContent>
  </MenuRoot>
)

type StateIcon = { readonly name: IconName; readonly look?: keyof typeof looks }

export function stateIcon({ state, status }: Pick<WorkRow, 'state' | 'status'>): StateIcon {
  if (status === 'Needs attention' || status === 'Failed') return { name: 'warning', look: 'danger' }
  if (state === 'Working') return { name: 'spinner' }
  if (status === 'Ready for review') return { name: 'checkCircle', look: 'success' }
  if (state === 'Landing') return { name: 'merge', look: 'success' }
  if (state === 'Waiting on you') return { name: 'help', look: 'warning' }
  if (status === 'Set aside') return { name: 'clock' }
  return { name: state === 'Idle' ? 'pause' : 'checkCircle' }
}

function notesOf({ status, card, files }: WorkRow) {
  const notes: { readonly icon: IconName; readonly text: string }[] = []
  if (status === 'In review') notes.push({ icon: 'eye', text: status })
  if (card) notes.push({ icon: 'kanban', text: card })
  if (files > 0) notes.push({ icon: 'files', text: files === 1 ? '1 file' : `${files} files` })
  return notes
}

const TOUCH = '@media (hover: none)'
const whileUsed = <Value,>(value: Value) => ({
  [stylex.when.ancestor(':hover', threadItemMarker)]: value,
  [stylex.when.ancestor(':focus-within', threadItemMarker)]: value,
  [stylex.when.ancestor(':has([data-popup-open])', threadItemMarker)]: value,
})

const styles = stylex.create({
  item: { position: 'relative' },
  row: { alignItems: 'start' },
  roomForMenu: {
    paddingInlineEnd: { default: null, [TOUCH]: `calc(${dimensionTokens.heightSmall} + ${spaceTokens.size2})` },
  },
  media: { marginBlockStart: spaceTokens.size0_5 },
  muted: { color: colorTokens.textMuted },
  noteLine: { alignItems: 'center', display: 'flex', gap: spaceTokens.size3 },
  note: { alignItems: 'center', display: 'inline-flex', gap: spaceTokens.size1, minWidth: 0 },
  noteText: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  end: { alignSelf: 'start' },
  givingWay: { opacity: { default: 1, ...whileUsed(0), [TOUCH]: 1 } },
  menuButton: {
    insetBlockStart: spaceTokens.size1,
    insetInlineEnd: spaceTokens.size1,
    opacity: { default: 0, ...whileUsed(1), [TOUCH]: 1 },
    position: 'absolute',
  },
})

const looks = stylex.create({
  danger: { color: colorTokens.textDestructive },
  success: { color: colorTokens.textSuccess },
  warning: { color: colorTokens.textWarning },
})

const { className: row } = stylex.props(styles.row)
const { className: rowWithMenu } = stylex.props(styles.row, styles.roomForMenu)
const { className: muted } = stylex.props(styles.muted)
const { className: givingWay } = stylex.props(styles.givingWay)
const { className: menuButton } = stylex.props(styles.menuButton)
