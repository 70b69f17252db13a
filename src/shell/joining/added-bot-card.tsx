import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, PageTitle } from '#design/type/text.tsx'
import { BotInviteForm } from '#src/bots/share/bot-invite-form.tsx'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { reserveInvitesFor } from '#src/channels/room/reserve-invites.ts'
import { LateConnectorList } from '#src/connectors/list/late-connector-list.tsx'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { BotAvatar } from '#src/people/avatars/bot-avatar.tsx'
import { JoinCard, JoinCardTexts } from './join-card.tsx'
import type { SharedBot } from './shared-bot.ts'
import { useBotSignIns } from './use-bot-sign-ins.ts'

type AddedBotCardProps = {
  readonly bot: SharedBot
  /** Of the link. */
  readonly code: string
  readonly dmId: string
  readonly placeId: string
}

/** What can be done with a bot that was just added, before its first job. */
export function AddedBotCard({ bot, code, dmId, placeId }: AddedBotCardProps) {
  const navigateTo = useNavigateTo()
  const { client } = useModulesConnection()
  const { name, face, connectors } = bot
  const hasConnectors = connectors.length > 0
  return (
    <JoinCard>
      <JoinCardTexts>
        <BotAvatar seed={face} size="large" live />
        <PageTitle>{name} is yours</PageTitle>
        <MutedText>
          {hasConnectors
            ? "Sign in to what it uses, with your own accounts. You can also do this later, from the bot's card."
            : "It's in your direct messages, ready for its first job."}
        </MutedText>
      </JoinCardTexts>
      {hasConnectors && <SignIns placeId={placeId} />}
      <MwStack as="section" gap={3} aria-labelledby="share-bot" {...stylex.props(styles.section)}>
        <MwRow>
          <MwHeading id="share-bot">Share it with friends</MwHeading>
          <SmallBadge>Optional</SmallBadge>
        </MwRow>
        <BotInviteForm name={name} onInvite={reserveInvitesFor(client, code)} />
      </MwStack>
      {/* oxlint-disable-next-line jsx-a11y/no-autofocus -- what comes next */}
      <Button autoFocus onClick={() => navigateTo(`/channels/dms/${dmId}`)}>
        Open chat
      </Button>
    </JoinCard>
  )
}

const SignIns = ({ placeId }: { readonly placeId: string }) => (
  <LateConnectorList connectors={useBotSignIns(placeId)} fixed />
)

const styles = stylex.create({ section: { textAlign: 'start', width: '100%' } })
