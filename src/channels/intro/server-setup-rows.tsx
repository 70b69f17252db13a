import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { Item, ItemText, MwItemActions, MwItemMedia } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { Reveal } from '#design/motion/reveal.tsx'
import { colorTokens, dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { Note } from '#design/type/text.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { isAllDone, type SetupStep } from './intro-texts.ts'
import { SetupActionTiles } from './setup-action-tiles.tsx'

const steps = {
  invite: { icon: 'invite', title: 'Invite your friends', body: 'Send a link so they can join this server.' },
  bot: { icon: 'bot', title: 'Make a bot', body: 'Say what it should do. It joins your server and helps here.' },
  project: {
    icon: 'kanban',
    title: 'Start a project',
    body: 'A goal, its tickets and a coordinator that starts the work.',
  },
} as const

/** When the news that all is done comes in, and when a bot's row does after the one before, in steps. */
const ALL_DONE_STEPS = 12
const BOT_STEPS = 2

export type SetupHandlers = {
  readonly onInvite?: () => void
  readonly onTryBot?: () => void
  readonly onStartProject?: () => void
}

export function offeredSteps({ onInvite, onTryBot, onStartProject }: SetupHandlers): readonly SetupStep[] {
  const handlers = { invite: onInvite, bot: onTryBot, project: onStartProject }
  return (['invite', 'bot', 'project'] as const).filter(step => handlers[step])
}

type ServerSetupRowsProps = SetupHandlers & {
  readonly done?: readonly string[]
  /** The bots that are here already. */
  readonly bots?: readonly AvatarMember[]
  readonly onAsk?: (bot: AvatarMember) => void
}

/** What to do with a new server, and whom to ask. */
export function ServerSetupRows({ done = NONE, bots = [], onAsk, ...handlers }: ServerSetupRowsProps) {
  const { onInvite, onTryBot, onStartProject } = handlers
  const offered = offeredSteps(handlers)
  const allDone = isAllDone(offered, done)
  const [wasDone] = useState(allDone)
  const onClick = { invite: onInvite, bot: onTryBot, project: onStartProject }
  return (
    <MwStack gap={4}>
      <Reveal show={!allDone} {...stylex.props(styles.tiles)}>
        <SetupActionTiles
          actions={offered.map(step => ({
            ...steps[step],
            done: done.includes(step),
            onClick: () => onClick[step]?.(),
          }))}
        />
      </Reveal>
      {allDone && !wasDone && (
        <MwRow role="status" {...stylex.props(entrances.rise, afterSteps(ALL_DONE_STEPS))}>
          <MwIcon name="checkCircle" {...stylex.props(styles.check)} />
          Your server is set up.
        </MwRow>
      )}
      {bots.length > 0 && (
        <MwStack gap={1}>
          <Note>{botsSentence(bots.length, onAsk !== undefined)}</Note>
          {bots.map((bot, index) => (
            <BotRow key={bot.seed ?? bot.name} bot={bot} steps={index * BOT_STEPS} onAsk={onAsk} />
          ))}
        </MwStack>
      )}
    </MwStack>
  )
}

function botsSentence(count: number, canAsk: boolean): string {
  if (count === 1) return canAsk ? 'A bot is here. Ask it something.' : 'A bot is here. Type its name with @ to ask it.'
  return canAsk ? 'Bots are here. Pick one to ask.' : 'Bots are here. Type a name with @ to ask one.'
}

type BotRowProps = Pick<ServerSetupRowsProps, 'onAsk'> & { readonly bot: AvatarMember; readonly steps: number }

const BotRow = ({ bot, steps: delay, onAsk }: BotRowProps) => (
  <Item
    size="small"
    interactive={onAsk !== undefined}
    render={onAsk && <ButtonRoot onClick={() => onAsk(bot)} />}
    {...stylex.props(styles.bot, entrances.side, afterSteps(delay))}
  >
    <MwItemMedia>
      <MemberAvatar member={bot} size="small" />
    </MwItemMedia>
    <ItemText title={bot.name} />
    <MwItemActions>
      {onAsk ? `Ask ${bot.name}` : `@${bot.name} to ask`}
      {onAsk && <MwIcon name="mention" size="small" />}
    </MwItemActions>
  </Item>
)

const NONE: readonly string[] = []

const styles = stylex.create({
  tiles: { maxWidth: dimensionTokens.widthReadingContent },
  check: { color: colorTokens.textSuccess },
  bot: { maxWidth: dimensionTokens.widthReadingContent, textAlign: 'start' },
})
