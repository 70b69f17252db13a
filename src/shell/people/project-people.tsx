import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useState } from 'react'
import { MwAvatarGroup, MwAvatarGroupCount } from '#design/avatar/avatar.tsx'
import { QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { Text } from '#design/type/text.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { counted } from '#src/lib/counted.ts'
import { useClock } from '#src/lib/time/clock.ts'
import { formatRelativeTime } from '#src/lib/time/format-time.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { MemberIdentity } from '#src/people/avatars/member-identity.tsx'
import { AddBotButton } from './add-bot-menu.tsx'
import { MemberCards } from './member-cards.tsx'
import type { PeopleProps } from './people-props.ts'
import { isBot, isOffline, isOnline, keyOfRow, type MemberRow } from './people-rows.ts'

type ProjectPeopleProps = PeopleProps & {
  /** How many show without a press. */
  readonly faces?: number
}

/** The people of a project as a few faces, which open the whole list. */
export function ProjectPeople(props: ProjectPeopleProps) {
  const { members, faces = 5, onMember, onSetupBot, onAddPeople, yourBots, onAddBot } = props
  const [isOpen, setOpen] = useState(false)
  const close = () => setOpen(false)
  const online = members.filter(isOnline)
  const offline = members.filter(isOffline)
  const bots = members.filter(isBot)
  const people = [...online, ...offline]
  const counts = [counted(people.length, 'person', 'people'), ...(bots.length > 0 ? [counted(bots.length, 'bot')] : [])]

  const entry = (row: MemberRow, note: ReactNode, isMuted = false) => {
    const identity = <MemberIdentity member={row} note={note} muted={isMuted} />
    const key = keyOfRow(row)
    if (row.card) {
      return (
        <PopoverTrigger
          key={key}
          payload={key}
          data-member={key}
          render={<Item interactive size="small" render={<ButtonRoot />} />}
        >
          {identity}
        </PopoverTrigger>
      )
    }
    if (!onMember || row.bot) {
      return (
        <Item key={key} size="small">
          {identity}
        </Item>
      )
    }
    const choose = () => {
      close()
      onMember(row)
    }
    return (
      <Item key={key} interactive size="small" render={<ButtonRoot onClick={choose} />}>
        {identity}
      </Item>
    )
  }

  return (
    <PopoverRoot open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger render={<QuietButton />} aria-label="People in this project" aria-description={counts.join(', ')}>
        <span aria-hidden="true" {...stylex.props(styles.faces)}>
          <MwAvatarGroup>
            {people.slice(0, faces).map((person, at) => (
              <MemberAvatar
                key={keyOfRow(person)}
                member={person}
                size="small"
                className={at < FACES_WHEN_NARROW ? undefined : givingWay}
              />
            ))}
            <Rest count={people.length - faces} className={givingWay} />
            <Rest count={people.length - Math.min(faces, FACES_WHEN_NARROW)} className={whenNarrow} />
          </MwAvatarGroup>
        </span>
      </PopoverTrigger>
      <MwPopoverContent flush tall side="bottom" align="end" aria-label="People in this project">
        <MwStack gap={1} padding={2}>
          <Text as="h2" variant="compactLabel" {...stylex.props(styles.heading)}>
            {counts.join(' · ')}
          </Text>
          <MemberCards members={members}>
            <MwItemGroup>
              {online.map(row => entry(row, row.status === 'idle' ? 'Away' : 'Here now'))}
              {bots.map(row => entry(row, row.note ?? row.custom))}
              {offline.map(row => entry(row, row.seen === undefined ? 'Away' : <LastHere seen={row.seen} />, true))}
            </MwItemGroup>
          </MemberCards>
          {(onAddPeople ?? onSetupBot) && (
            <MwRow gap={1}>
              {onAddPeople && (
                <QuietButton
                  onClick={() => {
                    close()
                    onAddPeople()
                  }}
                >
                  <MwIcon name="invite" />
                  Add people
                </QuietButton>
              )}
              {onSetupBot && <AddBotButton yourBots={yourBots} onAdd={onAddBot} onSetup={onSetupBot} close={close} />}
            </MwRow>
          )}
        </MwStack>
      </MwPopoverContent>
    </PopoverRoot>
  )
}

type RestProps = { readonly count: number; readonly className: string | undefined }

const Rest = ({ count, className }: RestProps) =>
  count > 0 && <MwAvatarGroupCount className={className}>+{count}</MwAvatarGroupCount>

const FACES_WHEN_NARROW = 2

const LastHere = ({ seen }: { readonly seen: number }) => useClock(() => `Last here ${formatRelativeTime(seen)}`)

const NARROW = '@container panel-header (max-width: 28rem)'

const styles = stylex.create({
  faces: { display: 'flex' },
  givingWay: { display: { default: null, [NARROW]: 'none' } },
  whenNarrow: { display: { default: 'none', [NARROW]: 'inline' } },
  heading: { margin: 0, padding: '0.5rem' },
})
const { className: givingWay } = stylex.props(styles.givingWay)
const { className: whenNarrow } = stylex.props(styles.whenNarrow)
