import type { ReactNode } from 'react'
import { MwSelectContent, MwSelectItem, MwSelectTrigger } from '#design/choices/select.tsx'
import { MwFieldLabel } from '#design/fields/field.tsx'
import { MwGrid, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwTicketPriority } from '#design/ticket/ticket-marks.tsx'
import { type Card, cardPriorities, cardStates } from '#modules/card/data.ts'
import {
  cardMoveCommands,
  cardPriorityLabels,
  cardStateLabels,
  isCardPriority,
  isCardState,
} from '#modules/card/labels.ts'
import { parseTags } from '#modules/card/parse-tags.ts'
import { cardRecords } from '#modules/card/records.ts'
import { AutosaveFieldSelect } from '#src/forms/autosave-field-select.tsx'
import {
  AutosaveField,
  AutosaveFieldError,
  AutosaveFieldInput,
  AutosaveFieldLine,
  AutosaveFieldTextarea,
} from '#src/forms/autosave-field.tsx'
import type { RunningCommand } from '#src/records/commands/commands.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { textIn } from '#src/host/drafts/drafts.ts'
import { CardDueDate } from './card-due-date.tsx'
import { cardOwnerLook, type CardPerson, type CardSurroundings } from './card-surroundings.ts'

const NO_OWNER = '__none'
const MAX_CHARS = { title: 200, intent: 2000, body: 20_000 }

type CardFieldsProps = {
  readonly card: Card
  readonly canEdit: boolean
  readonly surroundings: Pick<CardSurroundings, 'people' | 'whoIs'>
}

/** What a card is about. */
export function CardTextFields({ card, canEdit }: Omit<CardFieldsProps, 'surroundings'>) {
  const { commands } = useRecords(cardRecords)
  const { projectId, id, title, intent, body } = card
  const update = (fields: Partial<Pick<Card, 'title' | 'intent' | 'body'>>, requestId: string) =>
    saveOrFail(commands.update({ projectId, id, ...fields }, { requestId, replaces: card }))
  return (
    <MwStack gap={4}>
      <AutosaveField
        required
        disabled={!canEdit}
        value={title}
        place={textIn(projectId, `card:${id}:title`)}
        onSave={(text, requestId) => update({ title: text }, requestId)}
      >
        <MwFieldLabel>Title</MwFieldLabel>
        <AutosaveFieldInput name="title" maxLength={MAX_CHARS.title} />
        <AutosaveFieldError />
      </AutosaveField>
      <AutosaveField
        disabled={!canEdit}
        value={intent}
        place={textIn(projectId, `card:${id}:aim`)}
        onSave={(text, requestId) => update({ intent: text }, requestId)}
      >
        <MwFieldLabel>Aim</MwFieldLabel>
        <AutosaveFieldLine name="intent" maxLength={MAX_CHARS.intent} placeholder="What should this accomplish?" />
        <AutosaveFieldError />
      </AutosaveField>
      <AutosaveField
        disabled={!canEdit}
        value={body}
        place={textIn(projectId, `card:${id}:body`)}
        onSave={(text, requestId) => update({ body: text }, requestId)}
      >
        <MwFieldLabel>Body</MwFieldLabel>
        <AutosaveFieldTextarea name="body" rows={4} maxLength={MAX_CHARS.body} placeholder="Add details…" />
        <AutosaveFieldError />
      </AutosaveField>
    </MwStack>
  )
}

/** How a card stands, and whose it is. */
export function CardFields({ card, canEdit, surroundings }: CardFieldsProps) {
  const { commands } = useRecords(cardRecords)
  const { projectId, id, state, priority, owner, tags } = card
  const onCard = { projectId, id }
  const disabled = !canEdit

  const move = async (next: string) => {
    if (isCardState(next) && next !== state)
      await saveOrFail(commands[cardMoveCommands[next]](onCard, { replaces: card }))
  }
  const setPriority = async (next: string) => {
    if (isCardPriority(next)) await saveOrFail(commands.setPriority({ ...onCard, priority: next }, { replaces: card }))
  }
  const setOwner = (ownerId: string) => {
    const person = surroundings.people.find(known => known.id === ownerId)
    const next = person && { kind: person.kind, id: person.id }
    return saveOrFail(commands.setOwner({ ...onCard, owner: next }, { replaces: card }))
  }
  return (
    <MwStack gap={4}>
      <MwGrid gap={4} tile="medium">
        <ChoiceField label="Status" value={state} disabled={disabled} onSave={move}>
          {cardStates.map(option => (
            <MwSelectItem key={option} value={option}>
              {cardStateLabels[option]}
            </MwSelectItem>
          ))}
        </ChoiceField>
        <ChoiceField label="Priority" value={priority} disabled={disabled} onSave={setPriority}>
          {cardPriorities.map(option => (
            <MwSelectItem key={option} value={option} label={cardPriorityLabels[option]}>
              <MwRow as="span" gap={2} wrap={false}>
                <MwTicketPriority priority={option} aria-hidden="true" />
                {cardPriorityLabels[option]}
              </MwRow>
            </MwSelectItem>
          ))}
        </ChoiceField>
        <ChoiceField label="Owner" value={owner?.id ?? NO_OWNER} disabled={disabled} onSave={setOwner}>
          {ownerOptions(card, surroundings).map(({ value, label }) => (
            <MwSelectItem key={value} value={value}>
              {label}
            </MwSelectItem>
          ))}
        </ChoiceField>
        <CardDueDate card={card} canEdit={canEdit} />
      </MwGrid>
      <AutosaveField
        disabled={disabled}
        value={tagsText(tags)}
        place={textIn(projectId, `card:${id}:tags`)}
        tidy={text => tagsText(parseTags(text))}
        onSave={(text, requestId) =>
          saveOrFail(commands.setTags({ ...onCard, tags: parseTags(text) }, { requestId, replaces: card }))
        }
      >
        <MwFieldLabel>Tags</MwFieldLabel>
        <AutosaveFieldInput name="tags" placeholder="Separate with commas" />
        <AutosaveFieldError />
      </AutosaveField>
    </MwStack>
  )
}

const tagsText = (tags: readonly string[]) => tags.join(', ')

type ChoiceFieldProps = {
  readonly label: string
  readonly value: string
  readonly disabled: boolean
  readonly onSave: (value: string) => Promise<void>
  readonly children: ReactNode
}

const ChoiceField = ({ label, value, disabled, onSave, children }: ChoiceFieldProps) => (
  <AutosaveField value={value} disabled={disabled} onSave={onSave}>
    <MwFieldLabel>{label}</MwFieldLabel>
    <AutosaveFieldSelect disabled={disabled}>
      <MwSelectTrigger aria-label={label} />
      <MwSelectContent>{children}</MwSelectContent>
    </AutosaveFieldSelect>
    <AutosaveFieldError />
  </AutosaveField>
)

/** Of an owner who left, the name still shows. */
function ownerOptions(card: Card, surroundings: CardFieldsProps['surroundings']) {
  const { people, whoIs } = surroundings
  const { owner } = card
  const absent = owner && !people.some(({ id }) => id === owner.id) && cardOwnerLook(card, surroundings)
  const nameOf = ({ name, kind, madeBy }: CardPerson) =>
    kind === 'bot' && madeBy ? `${name} (made by ${whoIs(madeBy) ?? 'someone'})` : name
  return [
    { value: NO_OWNER, label: 'No owner' },
    ...(absent ? [{ value: owner.id, label: absent.name }] : []),
    ...people.map(person => ({ value: person.id, label: nameOf(person) })),
  ]
}

/** Saved when the connection is back, if it is lost. */
async function saveOrFail({ result }: Pick<RunningCommand, 'result'>): Promise<void> {
  const settled = await result
  if (settled.ok) return
  throw isOvertaken(settled.error) ? settled.error : new Error('Couldn’t save. Try again in a moment.')
}
