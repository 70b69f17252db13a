import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import type { Card } from '#modules/card/data.ts'
import { cardRecords } from '#modules/card/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type Attachment, attachmentKey } from './card-links.ts'
import { LinkedRow, NameOrButton } from './card-ref.tsx'
import { LinkPicker } from './link-picker.tsx'
import { useFailureLine } from '../rows/use-failure-line.ts'

const kinds = { file: { word: 'File', icon: 'attach' }, output: { word: 'Output', icon: 'link' } } as const

type CardAttachmentsProps = {
  readonly card: Card
  /** What can still be attached. */
  readonly attachable: readonly Attachment[]
  readonly canEdit: boolean
  readonly adding: boolean
  readonly onCloseAdding: () => void
  readonly onOpenAttachment: ((attachment: Attachment) => void) | undefined
}

/** Files and outputs that belong to a card. */
export function CardAttachments(props: CardAttachmentsProps) {
  const { card, attachable, canEdit, adding, onCloseAdding, onOpenAttachment } = props
  const { commands } = useRecords(cardRecords)
  const { failure, clear, run } = useFailureLine()
  const { projectId, id, attachments } = card
  const isPicking = canEdit && adding && attachable.length > 0
  if (attachments.length === 0 && !isPicking && failure === undefined) return null

  const detach = ({ kind, id: attachmentId }: Attachment) =>
    run(commands.detach({ projectId, id, kind, attachmentId }, direct), 'Couldn’t remove that attachment.')
  const attach = async (key: string) => {
    const attachment = attachable.find(item => attachmentKey(item) === key)
    if (!attachment) return
    const isAttached = await run(commands.attach({ projectId, id, attachment }, direct), 'Couldn’t attach that item.')
    if (isAttached) onCloseAdding()
  }
  const cancel = () => {
    clear()
    onCloseAdding()
  }
  return (
    <MwStack gap={2}>
      <MwHeading level="h3">Attachments</MwHeading>
      {attachments.length > 0 && (
        <MwStack as="ul" gap={1} padding={0} aria-label="Attachments">
          {attachments.map(attachment => (
            <LinkedRow
              key={attachmentKey(attachment)}
              removeLabel={`Detach ${attachment.name}`}
              onRemove={canEdit ? () => void detach(attachment) : undefined}
            >
              <MwIcon name={kinds[attachment.kind].icon} size="small" />
              <NameOrButton onClick={onOpenAttachment && (() => onOpenAttachment(attachment))}>
                {attachment.name}
              </NameOrButton>
              <SmallBadge>{kinds[attachment.kind].word}</SmallBadge>
            </LinkedRow>
          ))}
        </MwStack>
      )}
      {isPicking && (
        <LinkPicker
          label="Attach a file or output"
          placeholder="Attach file or output"
          options={attachable.map(item => ({
            value: attachmentKey(item),
            label: `${kinds[item.kind].word}: ${item.name}`,
          }))}
          onPick={key => void attach(key)}
          onCancel={cancel}
        />
      )}
      <FailureCallout>{failure}</FailureCallout>
    </MwStack>
  )
}

const direct = { direct: true }
