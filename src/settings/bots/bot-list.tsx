import * as stylex from '@stylexjs/stylex'
import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { Item, ItemIcon, ItemText, MwItemActions, MwItemContent, MwItemDescription } from '#design/items/item.tsx'
import { opacityTokens } from '#design/tokens/tokens.stylex.ts'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'

export type BotListRow = {
  readonly id: string
  readonly member: AvatarMember
  readonly where?: string
  readonly model?: string
  readonly paused?: boolean
}

type BotListProps = {
  readonly bots: readonly BotListRow[]
  readonly onOpen: (id: string) => void
  readonly onPause?: (id: string, paused: boolean) => void
  readonly onMake?: () => void
  readonly openLabel?: string
  readonly description?: string
}

export function BotList(props: BotListProps) {
  const { bots, onOpen, onPause, onMake, openLabel = 'Open' } = props
  const { description = 'The bots you made, wherever they are. Open one to change its model, face or job.' } = props
  return (
    <SettingsGroup description={description}>
      {bots.length === 0 && (
        <Item flush data-setting="bots-empty">
          <ItemIcon name="bot" />
          <MwItemContent>
            <MwItemDescription wrap>No bots yet. Type /bot in a channel to make one.</MwItemDescription>
          </MwItemContent>
          {onMake && (
            <MwItemActions>
              <SmallButton onClick={onMake}>Make a bot</SmallButton>
            </MwItemActions>
          )}
        </Item>
      )}
      {bots.map(({ id, member, where, model, paused = false }) => {
        const line = [where, model, paused && 'paused'].filter(Boolean).join(' · ')
        const pause = paused ? 'Resume' : 'Pause'
        return (
          <Item key={id} flush data-setting={`bot-${id}`} data-follow-ignore="">
            <MemberAvatar member={member} size="medium" className={paused ? faded : undefined} />
            <ItemText title={member.name}>{line}</ItemText>
            <MwItemActions>
              {onPause && (
                <QuietButton aria-label={`${pause} ${member.name}`} onClick={() => onPause(id, !paused)}>
                  {pause}
                </QuietButton>
              )}
              <SmallButton aria-label={`${openLabel} ${member.name}`} data-opens={id} onClick={() => onOpen(id)}>
                {openLabel}
              </SmallButton>
            </MwItemActions>
          </Item>
        )
      })}
    </SettingsGroup>
  )
}

const styles = stylex.create({ faded: { opacity: opacityTokens.contentDisabled } })
const { className: faded } = stylex.props(styles.faded)
