import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import type { Card, Comment } from '#modules/card/data.ts'
import { historyActor, type Lookups } from '#modules/card/history-line.ts'
import { cardRecords } from '#modules/card/records.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { FailureCallout } from '../rows/failure-callout.tsx'
import { useFailureLine } from '../rows/use-failure-line.ts'

const MAX_COMMENT = 5000

type CardCommentsProps = { readonly card: Card; readonly canEdit: boolean; readonly lookups: Lookups }

export function CardComments({ card: { projectId, id }, canEdit, lookups }: CardCommentsProps) {
  const { collections, commands } = useRecords(cardRecords)
  const { data } = useRows(collections.Comment, { projectId, cardId: id })
  const [now] = useState(() => new Date())
  const [editedId, setEditedId] = useState<string>()
  const { failure, run } = useFailureLine()

  const save = async (commentId: string, text: string) => {
    const command = commands.editComment({ projectId, id, commentId, text }, direct)
    if (await run(command, 'Couldn’t save the edited comment.')) setEditedId(undefined)
  }
  const remove = (commentId: string) =>
    run(commands.removeComment({ projectId, id, commentId }, direct), 'Couldn’t delete the comment.')
  return (
    <MwStack gap={4}>
      {data.length > 0 && (
        <MwStack as="ul" gap={4} padding={0} aria-label="Comments">
          {[...data]
            .sort((a, b) => a.at.localeCompare(b.at))
            .map(comment => (
              <MwStack key={comment.id} as="li" gap={1}>
                <CommentHead comment={comment} author={historyActor(comment, lookups)} now={now}>
                  {canEdit && comment.id !== editedId && (
                    <>
                      <Button
                        variant="ghost"
                        size="extra-small"
                        tone="muted"
                        aria-label="Edit comment"
                        onClick={() => setEditedId(comment.id)}
                      >
                        Edit
                      </Button>
                      <Button
                        variant="ghost"
                        size="extra-small"
                        tone="muted"
                        aria-label="Delete comment"
                        onClick={() => void remove(comment.id)}
                      >
                        Delete
                      </Button>
                    </>
                  )}
                </CommentHead>
                {comment.id === editedId ? (
                  <CommentEditor
                    text={comment.text}
                    onSave={text => save(comment.id, text)}
                    onCancel={() => setEditedId(undefined)}
                  />
                ) : (
                  <Text style={{ whiteSpace: 'pre-wrap' }}>{comment.text}</Text>
                )}
              </MwStack>
            ))}
        </MwStack>
      )}
      <FailureCallout>{failure}</FailureCallout>
      {canEdit && <CommentForm onAdd={text => commands.comment({ projectId, id, text }, direct).result} />}
    </MwStack>
  )
}

const direct = { direct: true }

type CommentHeadProps = {
  readonly comment: Comment
  readonly author: string
  readonly now: Date
  readonly children: React.ReactNode
}

function CommentHead({ comment: { at, editedAt }, author, now, children }: CommentHeadProps) {
  const { label, full, dateTime } = formatWhen(at, now)
  return (
    <MwRow gap={2}>
      <Text variant="label">{author}</Text>
      <Text variant="metadata" muted>
        <Time dateTime={dateTime} title={full}>
          {label}
        </Time>
        {editedAt && ' (edited)'}
      </Text>
      {children}
    </MwRow>
  )
}

type CommentEditorProps = {
  readonly text: string
  readonly onSave: (text: string) => Promise<void>
  readonly onCancel: () => void
}

function CommentEditor({ text, onSave, onCancel }: CommentEditorProps) {
  const [draft, setDraft] = useState(text)
  const [isBusy, save] = useBusy(() => onSave(draft.trim()))
  return (
    <MwStack gap={2}>
      <Textarea
        aria-label="Edit comment text"
        maxLength={MAX_COMMENT}
        autoFocus
        value={draft}
        onValueChange={setDraft}
      />
      <MwRow gap={2} justify="end">
        <Button variant="ghost" size="small" onClick={onCancel}>
          Cancel
        </Button>
        <Button size="small" disabled={isBusy || !draft.trim()} onClick={() => void save()}>
          Save
        </Button>
      </MwRow>
    </MwStack>
  )
}

function CommentForm({ onAdd }: { readonly onAdd: (text: string) => Promise<{ readonly ok: boolean }> }) {
  const [text, setText] = useState('')
  const [hasFailed, setFailed] = useState(false)
  const [isBusy, add] = useBusy(async () => {
    setFailed(false)
    const { ok } = await onAdd(text.trim())
    setFailed(!ok)
    // What was typed meanwhile stays.
    if (ok) setText(current => (current === text ? '' : current))
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (text.trim()) void add()
  }
  return (
    <MwStack as="form" gap={2} onSubmit={submit}>
      <Textarea
        name="comment"
        aria-label="Comment"
        placeholder="Add a comment"
        maxLength={MAX_COMMENT}
        value={text}
        onValueChange={setText}
      />
      {hasFailed && (
        <FailureCallout title="Couldn’t add the comment">
          Your text is still here. Try again in a moment.
        </FailureCallout>
      )}
      <MwRow justify="end">
        <Button type="submit" size="small" variant="outline" disabled={isBusy || !text.trim()}>
          Comment
        </Button>
      </MwRow>
    </MwStack>
  )
}
