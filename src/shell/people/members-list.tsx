import * as stylex from '@stylexjs/stylex'
import { memo } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwSidebarMenu, MwSidebarMenuButton, MwSidebarMenuNote } from '#design/sidebar/sidebar-menu.tsx'
import { MwSidebar, MwSidebarGroup, MwSidebarNav } from '#design/sidebar/sidebar.tsx'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { MemberIdentity, MemberSectionHeading } from '#src/people/avatars/member-identity.tsx'
import { AddBotMenu } from './add-bot-menu.tsx'
import { MemberCards } from './member-cards.tsx'
import type { PeopleProps } from './people-props.ts'
import { isBot, isOffline, isOnline, keyOfRow, type MemberRow } from './people-rows.ts'

const groups = [
  { name: 'Online', holds: isOnline },
  { name: 'Bots', holds: (row: MemberRow) => isBot(row) && row.kind !== 'quick' },
  { name: 'Working now', holds: (row: MemberRow) => isBot(row) && row.kind === 'quick' },
  { name: 'Offline', holds: isOffline },
] as const

/** The people and bots of a place, beside its conversation. */
export const MembersList = memo(function MembersList(props: PeopleProps) {
  const { members, onMember, onSetupBot, onAddPeople, yourBots = [], onAddBot, areBotsLoading = false } = props
  const hasBots = members.some(isBot)
  return (
    <MwSidebar fluid aria-label="Members">
      <MwSidebarNav aria-label="People in this server">
        {onAddPeople && (
          <ButtonRoot render={<MwSidebarMenuButton />} onClick={onAddPeople}>
            <MwIcon name="invite" />
            Add people
          </ButtonRoot>
        )}
        {members.length === 0 && (
          <MwSidebarMenu>
            <MwSidebarMenuNote>Nobody here yet.</MwSidebarMenuNote>
          </MwSidebarMenu>
        )}
        <MemberCards members={members}>
          {groups.map(({ name, holds }) => {
            const rows = members.filter(holds)
            const isForBots = name === 'Bots' && onSetupBot !== undefined
            if (rows.length === 0 && !isForBots) return null
            return (
              <MwSidebarGroup key={name} role="group" aria-label={name}>
                <div {...stylex.props(styles.header)}>
                  <MemberSectionHeading label={name} count={rows.length} />
                  {isForBots &&
                    (yourBots.length > 0 && onAddBot ? (
                      <AddBotMenu yourBots={yourBots} onAdd={onAddBot} onSetup={onSetupBot} />
                    ) : (
                      <IconButton
                        icon="plus"
                        iconSize="small"
                        size="icon-extra-small"
                        tone="muted"
                        aria-label="Set up a bot"
                        title="Set up a bot"
                        onClick={onSetupBot}
                      />
                    ))}
                </div>
                <MwSidebarMenu {...stylex.props(styles.rows)}>
                  {rows.length === 0 && !hasBots && !areBotsLoading && (
                    <MwSidebarMenuNote>No bots yet.</MwSidebarMenuNote>
                  )}
                  {rows.some(isBot) ? (
                    <Presence initial={false}>
                      {rows.map(row => (
                        <PresenceItem key={keyOfRow(row)} as="li" preset="scaleIn">
                          <Row row={row} onMember={onMember} />
                        </PresenceItem>
                      ))}
                    </Presence>
                  ) : (
                    // There may be thousands of people, who come and go all the time.
                    rows.map(row => (
                      <li key={keyOfRow(row)}>
                        <Row row={row} onMember={onMember} />
                      </li>
                    ))
                  )}
                </MwSidebarMenu>
              </MwSidebarGroup>
            )
          })}
        </MemberCards>
      </MwSidebarNav>
    </MwSidebar>
  )
})

type RowProps = { readonly row: MemberRow } & Pick<PeopleProps, 'onMember'>

const Row = memo(function Row({ row, onMember }: RowProps) {
  const { note, custom, card } = row
  const identity = <MemberIdentity member={row} note={note ?? custom} muted={isOffline(row)} avatarSize="small" />
  const look = isOffline(row) ? undefined : present
  if (card) {
    const key = keyOfRow(row)
    return (
      <PopoverTrigger payload={key} data-member={key} render={<MwSidebarMenuButton className={look} />}>
        {identity}
      </PopoverTrigger>
    )
  }
  if (!onMember || row.bot) return <div {...stylex.props(styles.plain)}>{identity}</div>
  return (
    <ButtonRoot render={<MwSidebarMenuButton className={look} />} onClick={() => onMember(row)}>
      {identity}
    </ButtonRoot>
  )
})

const styles = stylex.create({
  header: {
    alignItems: 'center',
    display: 'flex',
    justifyContent: 'space-between',
    minHeight: '1.5rem',
    paddingInlineStart: spaceTokens.size2,
  },
  // Rows that leave are placed in it.
  rows: { gridTemplateColumns: 'minmax(0, 1fr)', position: 'relative' },
  present: { color: colorTokens.textDefault },
  plain: { display: 'flex', paddingBlock: spaceTokens.size1_5, paddingInline: spaceTokens.size2 },
})
const { className: present } = stylex.props(styles.present)
