import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from '#design/facts/facts.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { Meta, MutedText, PageTitle, Text } from '#design/type/text.tsx'
import { BotAvatar } from '#src/people/avatars/bot-avatar.tsx'
import { BrokenLink, DismissButton, JoinButton, JoinButtons, JoinCard, JoinCardTexts } from './join-card.tsx'
import { type SharedBot, shortList } from './shared-bot.ts'

type SharedBotCardProps = {
  /** Nothing while it is read, null when the link doesn't work. */
  readonly bot: SharedBot | null | undefined
  readonly adding: boolean
  readonly onAdd: () => void
  readonly onDismiss: () => void
}

/** A bot that somebody shared, to somebody who may take a copy of it. */
export function SharedBotCard({ bot, adding, onAdd, onDismiss }: SharedBotCardProps) {
  if (bot === undefined) {
    return (
      <JoinCard>
        <JoinCardTexts role="status" aria-label="Loading bot">
          <Skeleton variant="avatar" size="large" />
          <Skeleton variant="block" length="medium" />
          <Skeleton length="long" />
        </JoinCardTexts>
      </JoinCard>
    )
  }
  if (bot === null) {
    return (
      <JoinCard>
        <BrokenLink title="This bot link doesn't work">Ask whoever shared it for a new link.</BrokenLink>
        <DismissButton isOnly onClick={onDismiss} />
      </JoinCard>
    )
  }
  const { name, job, face, by } = bot
  return (
    <JoinCard>
      <JoinCardTexts>
        <BotAvatar seed={face} size="large" live />
        <MutedText>{by} shared a bot</MutedText>
        <PageTitle>{name}</PageTitle>
        <Text as="p">{job}</Text>
      </JoinCardTexts>
      <BotFacts {...bot} />
      <Meta as="p">
        {by} made this bot, not harborloom. You get your own copy, without {by}'s sign-ins or memory.
      </Meta>
      <JoinButtons>
        <JoinButton
          label="Add bot"
          busyLabel="Adding…"
          confirm="Lets a bot in that somebody else made"
          busy={adding}
          onClick={onAdd}
        />
        <DismissButton disabled={adding} onClick={onDismiss} />
      </JoinButtons>
    </JoinCard>
  )
}

/** What the copy brings along, if anything. */
function BotFacts({ name, hasRouting, connectors, routines }: SharedBot) {
  if (!hasRouting && connectors.length === 0 && routines.length === 0) return null
  return (
    <Facts aria-label={`What comes with ${name}`} {...stylex.props(styles.facts)}>
      {connectors.length > 0 && (
        <Fact label="Connects to">{shortList(connectors)}. You sign in with your own accounts.</Fact>
      )}
      {hasRouting && <Fact label="Routing">Your own copy of its custom router and instructions</Fact>}
      {routines.length > 0 && (
        <Fact label="Each day">{shortList(routines.map(({ time, text }) => `${time} ${text}`))}</Fact>
      )}
    </Facts>
  )
}

const Fact = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <MwFactsRow>
    <MwFactsLabel>{label}</MwFactsLabel>
    <MwFactsValue>{children}</MwFactsValue>
  </MwFactsRow>
)

const styles = stylex.create({ facts: { textAlign: 'start', width: '100%' } })
