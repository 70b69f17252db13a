import type { SubmitEvent } from 'react'
import { Button } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import type { Card } from '#modules/card/data.ts'
import { cardRecords } from '#modules/card/records.ts'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { type TextPlace, textIn } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { AddPanel } from './card-add-bar.tsx'
import type { RelatedCards } from './card-links.ts'
import { CardRef, LinkedRow, type OpenCard } from './card-ref.tsx'
import { closeOnEscape, LinkPicker } from './link-picker.tsx'
import { useFailureLine } from '../rows/use-failure-line.ts'

const MAX_TITLE = 200

type CardRelationsProps = {
  readonly card: Card
  readonly links: RelatedCards
  readonly canEdit: boolean
  readonly panel: AddPanel | undefined
  readonly onCloseAdding: () => void
  readonly onOpenCard: OpenCard
}

/** The card's parent, parts and blockers. */
export function CardRelations({ card, links, canEdit, panel, onCloseAdding, onOpenCard }: CardRelationsProps) {
  const { commands } = useRecords(cardRecords)
  const { failure, clear, run } = useFailureLine()
  const { projectId, id } = card
  const onCard = { projectId, id }
  const adding = canEdit ? panel : undefined
  const cancel = () => {
    clear()
    onCloseAdding()
  }
  const add = async (...command: Parameters<typeof run>) => {
    const isAdded = await run(...command)
    if (isAdded) onCloseAdding()
    return isAdded
  }
  const isShown = links.hasAnyRelation || (adding && adding !== 'attachment') || failure !== undefined
  if (!isShown) return null

  const { parent, subIssues, blockedBy, blocks, parentChoices, blockerChoices } = links
  const picksParent = adding === 'parent' && parentChoices.length > 0
  const picksBlocker = adding === 'blocker' && blockerChoices.length > 0
  const setParent = (parentId?: string) =>
    [commands.setParent({ ...onCard, parentId }, direct), 'Couldn’t update the parent issue.'] as const
  return (
    <MwStack gap={4}>
      {(parent || picksParent) && (
        <MwStack gap={2}>
          <MwHeading level="h3">Parent issue</MwHeading>
          {parent && (
            <LinkedRow
              as="div"
              removeLabel={`Remove parent ${parent.key}`}
              onRemove={canEdit ? () => void run(...setParent()) : undefined}
            >
              <CardRef card={parent} onOpen={onOpenCard} />
            </LinkedRow>
          )}
          {picksParent && (
            <LinkPicker
              label="Parent issue"
              placeholder="Choose a parent issue"
              options={parentChoices.map(toOption)}
              onPick={parentId => void add(...setParent(parentId))}
              onCancel={cancel}
            />
          )}
        </MwStack>
      )}
      {(subIssues.length > 0 || adding === 'subIssue') && (
        <MwStack gap={2}>
          <MwHeading level="h3">Sub-issues</MwHeading>
          <Cards label="Sub-issues" cards={subIssues} onOpenCard={onOpenCard} />
          {adding === 'subIssue' && (
            <SubIssueForm
              place={textIn(projectId, `card:${id}:sub-issue`)}
              onAdd={(title, requestId) => {
                const creating = commands.create({ projectId, title, parentId: id }, { ...direct, requestId })
                return add(creating, 'Couldn’t add the sub-issue.')
              }}
              onCancel={cancel}
            />
          )}
        </MwStack>
      )}
      {(blockedBy.length > 0 || picksBlocker) && (
        <MwStack gap={2}>
          <MwHeading level="h3">Blocked by</MwHeading>
          <Cards
            label="Blockers"
            cards={blockedBy}
            onOpenCard={onOpenCard}
            onRemove={
              canEdit
                ? blockerId =>
                    void run(commands.removeBlocker({ ...onCard, blockerId }, direct), 'Couldn’t remove that blocker.')
                : undefined
            }
          />
          {picksBlocker && (
            <LinkPicker
              label="Add blocker"
              placeholder="Add a blocker"
              options={blockerChoices.map(toOption)}
              onPick={blockerId =>
                void add(commands.addBlocker({ ...onCard, blockerId }, direct), 'Couldn’t add that blocker.')
              }
              onCancel={cancel}
            />
          )}
        </MwStack>
      )}
      {blocks.length > 0 && (
        <MwStack gap={2}>
          <MwHeading level="h3">Blocks</MwHeading>
          <Cards label="Blocks" cards={blocks} onOpenCard={onOpenCard} />
        </MwStack>
      )}
      <FailureCallout>{failure}</FailureCallout>
    </MwStack>
  )
}

const direct = { direct: true }
const toOption = ({ id, key, title }: Card) => ({ value: id, label: `${key} · ${title}` })

type CardsProps = {
  readonly label: string
  readonly cards: readonly Card[]
  readonly onOpenCard: OpenCard
  readonly onRemove?: ((cardId: string) => void) | undefined
}

const Cards = ({ label, cards, onOpenCard, onRemove }: CardsProps) =>
  cards.length > 0 && (
    <MwStack as="ul" gap={1} padding={0} aria-label={label}>
      {cards.map(card => (
        <LinkedRow
          key={card.id}
          removeLabel={`Remove blocker ${card.key}`}
          onRemove={onRemove && (() => onRemove(card.id))}
        >
          <CardRef card={card} onOpen={onOpenCard} />
        </LinkedRow>
      ))}
    </MwStack>
  )

type SubIssueFormProps = {
  readonly place: TextPlace
  readonly onAdd: (title: string, requestId: string) => Promise<boolean>
  readonly onCancel: () => void
}

function SubIssueForm({ place, onAdd, onCancel }: SubIssueFormProps) {
  const text = useText(place)
  const title = text.shown.trim()
  const [isBusy, add] = useBusy(async () => {
    const taken = text.take()
    if (await onAdd(title, taken.id)) taken.told()
    else taken.refused()
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (title) void add()
  }
  return (
    <MwRow as="form" gap={2} wrap={false} onSubmit={submit} onKeyDown={closeOnEscape(onCancel)}>
      <MwStack grow>
        <Input
          name="subIssue"
          aria-label="New sub-issue"
          placeholder="Add a sub-issue"
          maxLength={MAX_TITLE}
          autoFocus
          readOnly={isBusy}
          value={text.shown}
          onValueChange={text.write}
        />
      </MwStack>
      <SubmitButton variant="outline" busy={isBusy} disabled={!title}>
        Add sub-issue
      </SubmitButton>
      <Button variant="ghost" onClick={onCancel}>
        Cancel
      </Button>
    </MwRow>
  )
}
