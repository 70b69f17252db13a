import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, useMemo, useRef, useState } from 'react'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Command, MwCommandDialog, MwCommandEmpty, MwCommandInput } from '#design/menus/command.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { Caption } from '#design/type/text.tsx'
import { useShortcut } from '#kit/core/react/use-shortcut.ts'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { stepOutside } from '#src/lib/steps.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { PlaceMark } from '../marks/place-mark.ts'
import { SWITCHER_KEYS } from './switcher-keys.ts'
import { AnchoredOptionList } from './anchored-option-list.tsx'
import { channelEntry, type FinderEntry, FinderSections, memberEntry } from './finder-sections.tsx'
import { type Family, familyOf, sigils } from './switcher-score.ts'
import { useFinder } from './use-finder.ts'

export type SwitcherTarget = { readonly kind: 'dm' | 'channel' | 'server' | 'person'; readonly id: string }

export type SwitcherAction = {
  readonly id: string
  readonly label: string
  readonly icon?: IconName
  /** Further words that find it. */
  readonly keywords?: readonly string[]
  /** Its shortcut, as it is shown. */
  readonly keys?: string
} & ({ readonly items: readonly SwitcherAction[] } | { readonly onRun: () => void })

type Member = { readonly id: string; readonly member: AvatarMember }
type Unread = { readonly unread?: boolean }
type Channel = { readonly id: string; readonly name: string; readonly server: string; readonly mark?: PlaceMark }

type QuickSwitcherDialogProps = {
  readonly dms: readonly (Member & Unread)[]
  readonly text: readonly (Channel & Unread & { readonly forum?: boolean })[]
  readonly voice: readonly Channel[]
  readonly servers: readonly (Member & Unread)[]
  /** To begin a direct chat with. */
  readonly people: readonly Member[]
  readonly actions?: readonly SwitcherAction[]
  /** Some of them are still to come. */
  readonly loading?: boolean
  /** Names what couldn't be read. */
  readonly failed?: string
  readonly retrying?: boolean
  readonly onRetry?: () => void
  readonly onGo: (target: SwitcherTarget) => void
  /** Somebody may go there soon. */
  readonly onPreload?: (target: SwitcherTarget) => void
  readonly onClose: () => void
}

const NO_ACTIONS: readonly SwitcherAction[] = []

/** Goes wherever a few typed letters lead. */
export function QuickSwitcherDialog(props: QuickSwitcherDialogProps) {
  const { dms, text, voice, servers, people, actions = NO_ACTIONS } = props
  const { loading, failed, retrying, onRetry, onGo, onPreload, onClose } = props
  const { query, search, find } = useFinder()
  const [page, setPage] = useState<{ readonly label: string; readonly items: readonly SwitcherAction[] }>()
  const open = (next: typeof page) => {
    setPage(next)
    search('')
  }

  const places = useMemo(() => {
    const go = (kind: SwitcherTarget['kind'], id: string) => ({
      onChoose: () => {
        onClose()
        onGo({ kind, id })
      },
    })
    const near = (kind: SwitcherTarget['kind'], id: string) => ({
      ...go(kind, id),
      onNear: () => onPreload?.({ kind, id }),
    })
    return {
      dms: dms.map(({ id, member, unread }) => ({ ...memberEntry('@', id, member), unread, ...near('dm', id) })),
      text: text.map(channel => ({
        ...channelEntry('#', channel),
        unread: channel.unread,
        ...near('channel', channel.id),
      })),
      voice: voice.map(channel => ({ ...channelEntry('!', channel), ...go('channel', channel.id) })),
      servers: servers.map(({ id, member, unread }) => ({
        ...memberEntry('*', id, member),
        unread,
        ...near('server', id),
      })),
      people: people.map(({ id, member }) => ({ ...memberEntry('@', id, member), ...go('person', id) })),
    }
  }, [dms, text, voice, servers, people, onGo, onPreload, onClose])

  const actionEntry = (action: SwitcherAction): FinderEntry => {
    const { id, label, icon, keywords = [], keys } = action
    const run = 'items' in action ? () => open(action) : () => (onClose(), action.onRun())
    return {
      value: `> ${label} ${id}`,
      keywords: [label, ...keywords],
      icon: icon && <MwIcon name={icon} />,
      end: (
        <Caption {...stylex.props(styles.end)}>
          {'items' in action ? <MwIcon name="chevron" size="small" /> : keys}
        </Caption>
      ),
      onChoose: run,
    }
  }
  const allSections = () => {
    if (page) return [{ heading: page.label, entries: page.items.map(actionEntry) }]
    const family = familyOf(query)
    const section = (heading: string, entries: readonly FinderEntry[], of: Family) =>
      !family || family === of ? [{ heading, entries }] : []
    return [
      ...section('Direct messages', places.dms, 'people'),
      ...section('Text channels', places.text, 'text'),
      ...section('Voice channels', places.voice, 'voice'),
      ...section('Servers', places.servers, 'servers'),
      ...section('Message someone', places.people, 'people'),
      ...section('Actions', actions.map(actionEntry), 'actions'),
    ]
  }
  const { sections, palette } = find(allSections())
  const goBack = (event: KeyboardEvent) => {
    if (event.key !== 'Backspace' || query || !page) return
    event.preventDefault()
    open(undefined)
  }

  const content = useRef<HTMLDivElement>(null)
  // Else this press would still count as the wish to search.
  useShortcut(SWITCHER_KEYS, () => (stepOutside(), onClose()), { layer: content })

  const label = page?.label ?? 'Where would you like to go?'
  return (
    <DialogRoot open onOpenChange={isOpen => !isOpen && onClose()}>
      <MwCommandDialog ref={content} aria-label="Quick switcher">
        <Command {...palette} aria-label="Quick switcher">
          <MwCommandInput aria-label={label} placeholder={label} onKeyDown={goBack} />
          {!failed && !loading && <MwCommandEmpty>Nothing by that name.</MwCommandEmpty>}
          <AnchoredOptionList listKey={`${page?.label ?? ''}\0${query}`}>
            <FinderSections sections={sections} query={page ? '' : query} />
          </AnchoredOptionList>
          {!page && failed && onRetry && (
            <div {...stylex.props(styles.failure)}>
              <LoadFailedInline what={failed} retrying={retrying} onRetry={onRetry} />
            </div>
          )}
          <Hints isInPage={page !== undefined} hasActions={actions.length > 0} />
        </Command>
      </MwCommandDialog>
    </DialogRoot>
  )
}

function Hints({ isInPage, hasActions }: { readonly isInPage: boolean; readonly hasActions: boolean }) {
  const hints = isInPage
    ? [
        ['↵', 'go'],
        ['⌫', 'back'],
      ]
    : sigils.filter(({ family }) => hasActions || family !== 'actions').map(({ sign, family }) => [sign, family])
  return (
    <MwRow gap={3} {...stylex.props(hairlines.above, styles.hints)}>
      {hints.map(([key, word]) => (
        <Caption key={key}>
          <KeyboardKey variant="value">{key}</KeyboardKey> {word}
        </Caption>
      ))}
    </MwRow>
  )
}

const styles = stylex.create({
  failure: { paddingBlock: spaceTokens.size2, paddingInline: spaceTokens.size3 },
  hints: {
    paddingBlock: spaceTokens.size2,
    paddingInline: spaceTokens.size3,
  },
  end: { display: 'inline-flex', marginInlineStart: 'auto' },
})
