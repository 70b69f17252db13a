import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Text } from '#design/type/text.tsx'
import type { Card } from '#modules/card/data.ts'
import { cardStateLabels } from '#modules/card/labels.ts'
import { ConfirmAction } from '../rows/confirm-action.tsx'
import { type AddPanel, CardAddBar } from './card-add-bar.tsx'
import { CardAttachments } from './card-attachments.tsx'
import { CardComments } from './card-comments.tsx'
import { CardFields, CardTextFields } from './card-fields.tsx'
import { CardHistory } from './card-history.tsx'
import { attachableItems, cardRelations } from './card-links.ts'
import { CardSource, ExternalIssueLink, ProposedChange } from './card-notices.tsx'
import { CardRelations } from './card-relations.tsx'
import type { CardSurroundings } from './card-surroundings.ts'
import { CardThreads } from './card-threads.tsx'

type CardDetailProps = {
  readonly card: Card
  /** All of the project. */
  readonly cards: readonly Card[]
  readonly canEdit: boolean
  readonly surroundings: CardSurroundings
  readonly onClose: () => void
  readonly onOpenCard: (cardId: string) => void
  /** A card goes at once, and this dialog with it. So the failure is kept by whoever shows the dialog. */
  readonly onRemove: () => void
  readonly removeFailed: boolean
}

/** Everything about one card. */
export function CardDetail(props: CardDetailProps) {
  const { card, canEdit, onClose, onRemove, removeFailed } = props
  return (
    <OpenDialog onClose={onClose} size="wide" initialFocus="content" data-follow-ignore="">
      <DialogHeading title={card.title}>
        {card.key} · {cardStateLabels[card.state]}
      </DialogHeading>
      <CardContent key={card.id} {...props} />
      <MwDialogFooter justify="between">
        <MwRow gap={2}>
          {canEdit && (
            <ConfirmAction
              label="Delete card"
              title={`Delete “${card.title}”?`}
              description="Its comments and history go with it. This can’t be undone."
              action="Delete card"
              triggerVariant="ghost"
              onConfirm={onRemove}
            />
          )}
          {removeFailed && <Text role="alert">Couldn’t delete the card. Try again in a moment.</Text>}
        </MwRow>
        <OutlineButton data-agent-hidden="" onClick={onClose}>
          Close
        </OutlineButton>
      </MwDialogFooter>
    </OpenDialog>
  )
}

function CardContent({ card, cards, canEdit, surroundings, onClose, onOpenCard }: CardDetailProps) {
  const [panel, setPanel] = useState<AddPanel>()
  const links = cardRelations(card, cards)
  const attachable = attachableItems(card, surroundings.attachments)
  /** By the time that something is added, the person may be in the next panel. */
  const closeAdding = () => setPanel(now => (now === panel ? undefined : now))
  return (
    <MwDialogBody>
      <CardSource
        card={card}
        sourcePlaceName={surroundings.sourcePlaceName}
        onOpenSourceMessage={surroundings.onOpenSourceMessage}
        onClose={onClose}
      />
      <ExternalIssueLink card={card} canEdit={canEdit} />
      <ProposedChange card={card} />
      <CardTextFields card={card} canEdit={canEdit} />
      <CardFields card={card} canEdit={canEdit} surroundings={surroundings} />
      {(canEdit || links.hasAnyRelation || card.attachments.length > 0) && <Separator />}
      {canEdit && (
        <CardAddBar
          panel={panel}
          canAddBlocker={links.blockerChoices.length > 0}
          canAddParent={!card.parentId && links.parentChoices.length > 0}
          canAttach={attachable.length > 0}
          onPanel={setPanel}
        />
      )}
      <CardRelations
        card={card}
        links={links}
        canEdit={canEdit}
        panel={panel}
        onCloseAdding={closeAdding}
        onOpenCard={onOpenCard}
      />
      <CardAttachments
        card={card}
        attachable={attachable}
        canEdit={canEdit}
        adding={panel === 'attachment'}
        onCloseAdding={closeAdding}
        onOpenAttachment={surroundings.onOpenAttachment}
      />
      <Section title="Threads">
        <CardThreads card={card} canEdit={canEdit} surroundings={surroundings} />
      </Section>
      <Section title="History">
        <CardHistory card={card} lookups={surroundings} />
      </Section>
      <Section title="Comments">
        <CardComments card={card} canEdit={canEdit} lookups={surroundings} />
      </Section>
    </MwDialogBody>
  )
}

const Section = ({ title, children }: { readonly title: string; readonly children: React.ReactNode }) => (
  <>
    <Separator />
    <MwStack gap={3}>
      <MwHeading level="h3">{title}</MwHeading>
      {children}
    </MwStack>
  </>
)
