import { Button, QuietButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Card } from '#modules/card/data.ts'
import { cardRecords } from '#modules/card/records.ts'
import { sourcePlaceLabel } from '#modules/card/source-place.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useReadAgain } from '#src/lib/use-read-again.ts'
import { webLink } from '#src/lib/outside-link.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { CardSurroundings } from './card-surroundings.ts'
import { useFailureLine } from '../rows/use-failure-line.ts'

type CardProps = { readonly card: Card }
type CardSourceProps = CardProps &
  Pick<CardSurroundings, 'sourcePlaceName' | 'onOpenSourceMessage'> & { readonly onClose: () => void }

/** The message that a card was made from. */
export function CardSource({ card, sourcePlaceName, onOpenSourceMessage, onClose }: CardSourceProps) {
  const { sourceMessageId: messageId, sourcePlaceId: placeId } = card
  if (!messageId) return null
  const label = sourcePlaceLabel(placeId, (placeId && sourcePlaceName?.(placeId)) || '')
  if (!placeId || !onOpenSourceMessage) return <MutedText>{label}</MutedText>
  const open = () => {
    onClose()
    onOpenSourceMessage({ messageId, placeId })
  }
  return (
    <MwRow>
      <LinkButton onClick={open}>{label}</LinkButton>
    </MwRow>
  )
}

const providers = { github: 'GitHub Issues', linear: 'Linear' } as const

/** The issue elsewhere that a card is kept in step with. */
export function ExternalIssueLink({ card, canEdit }: CardProps & { readonly canEdit: boolean }) {
  const { commands } = useRecords(cardRecords)
  const { failure, run } = useFailureLine()
  const { projectId, id, external } = card
  const [isBusy, unlink] = useBusy(async () => {
    await run(commands.unlinkExternal({ projectId, id }, { direct: true }), 'Couldn’t unlink this external issue.')
  })
  if (!external) return null
  const { provider, key, url, lastSyncError } = external
  const address = webLink(url)
  return (
    <MwStack gap={2}>
      <MwRow gap={2}>
        <MwIcon name="link" size="small" />
        <Text>{providers[provider]}</Text>
        {address ? (
          <LinkButton render={<a href={address} target="_blank" rel="noopener noreferrer" />}>{key}</LinkButton>
        ) : (
          <SmallBadge>{key}</SmallBadge>
        )}
        {canEdit && (
          <QuietButton
            disabled={isBusy}
            data-agent-confirm="Ends this card’s link to the issue elsewhere"
            onClick={() => void unlink()}
          >
            {isBusy ? 'Unlinking…' : 'Unlink'}
          </QuietButton>
        )}
      </MwRow>
      {lastSyncError && <FailureCallout title="Last sync failed">{lastSyncError}</FailureCallout>}
      <FailureCallout>{failure}</FailureCallout>
    </MwStack>
  )
}

const CHANGED = 'This has changed since you opened it. Read it again before you apply it.'

/** A thread's proposal, which a person applies or turns down. */
export const ProposedChange = ({ card }: CardProps) =>
  card.proposal && <Proposal card={card} proposal={card.proposal} />

function Proposal({ card, proposal }: CardProps & { readonly proposal: NonNullable<Card['proposal']> }) {
  const { commands } = useRecords(cardRecords)
  const { projectId, id } = card
  const { note, intent, body } = proposal
  /** With what it replaces. */
  const isRead = useReadAgain(JSON.stringify([intent && [intent, card.intent], body && [body, card.body]]))
  const lines = [note, intent && `New aim: ${intent}`, body && `New body: ${body}`]
  // It goes with the proposal; the answer says nothing more.
  const decide = (command: 'agree' | 'decline') => commands[command]({ projectId, id }, { direct: true }).result
  return (
    <Callout role="region" aria-label="Proposed change" variant="information">
      <MwCalloutTitle>A thread proposed a change</MwCalloutTitle>
      {lines.map(
        line =>
          line && (
            <MwCalloutDescription key={line} style={{ whiteSpace: 'pre-wrap' }}>
              {line}
            </MwCalloutDescription>
          ),
      )}
      <MwCalloutActions>
        <Button
          size="small"
          data-agent-confirm="Agrees to the proposed change as you"
          onClick={() => (isRead() ? decide('agree') : defaultToaster.error(CHANGED))}
        >
          Apply
        </Button>
        <QuietButton data-agent-confirm="Discards the proposed change" onClick={() => decide('decline')}>
          Not now
        </QuietButton>
      </MwCalloutActions>
    </Callout>
  )
}
