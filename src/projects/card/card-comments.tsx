import { type SubmitEvent, useState } from 'react'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import { isNothingFocused } from '#kit/behaviours/focus-request.ts'
import { tell } from '#kit/collections/announcer.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Card, Comment } from '#modules/card/data.ts'
import { historyActor, type Lookups } from '#modules/card/history-line.ts'
import { cardRecords } from '#modules/card/records.ts'
import { isUnsent, withoutTwins } from '#modules/card/unsent.ts'
import { OvertakenNotice } from '#src/forms/overtaken-notice.tsx'
import { useEdit } from '#src/forms/use-edit.ts'
import { textOnly } from '#src/conversation/composer/refuse-files.ts'
import { arriveAt, writesBelow, writesTo } from '#src/host/arrival.ts'
import { textIn, type TextPlace } from '#src/host/drafts/drafts.ts'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { useToday } from '#src/lib/time/clock.ts'
import { useGone, useIsShown } from '#src/lib/use-effects.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { useFailureLine } from '../rows/use-failure-line.ts'

const MAX_COMMENT = 5000
const NOT_ADDED = 'Couldn’t add the comment'

type CardCommentsProps = { readonly card: Card; readonly canEdit: boolean; readonly lookups: Lookups }

export function CardComments({ card: { projectId, id }, canEdit, lookups }: CardCommentsProps) {
  const { collections, commands } = useRecords(cardRecords)
  const { data, status } = useRows(collections.Comment, { projectId, cardId: id })
  const comments = withoutTwins(data, told)
  const now = useToday()
  const [editedId, setEditedId] = useState<string>()
  const [closedId, setClosedId] = useState<string>()
  const { failure, run } = useFailureLine()
  const editPlace = (commentId: string) => textIn(projectId, `card:${id}:comment:${commentId}`)
  const place = textIn(projectId, `card:${id}:comment`)
  const edited = comments.find(comment => comment.id === editedId)
  useGone(edited, gone => {
    if (gone.id !== editedId || status === 'loading') return
    setEditedId(undefined)
    showLostDrafts('The comment you were editing was deleted', [editPlace(gone.id)])
  })

  const save = (commentId: string, text: string) =>
    run(commands.editComment({ projectId, id, commentId, text }, direct), 'Couldn’t save the edited comment.')
  const remove = (commentId: string) => {
    arriveAt(place) // the nearest button would delete the next comment
    return run(commands.removeComment({ projectId, id, commentId }, direct), 'Couldn’t delete the comment.')
  }
  return (
    <MwStack gap={4} {...writesBelow(place)}>
      {comments.length > 0 && (
        <MwStack as="ul" gap={4} padding={0} aria-label="Comments">
          {comments
            .toSorted((a, b) => a.at.localeCompare(b.at))
            .map(comment => (
              <MwStack key={comment.id} as="li" gap={1}>
                <CommentHead comment={comment} author={historyActor(comment, lookups)} now={now}>
                  {canEdit && comment.id !== editedId && !isUnsent(comment) && (
                    <>
                      <Button
                        variant="ghost"
                        size="extra-small"
                        tone="muted"
                        aria-label="Edit comment"
                        ref={comment.id === closedId ? focusIfLost : undefined}
                        onClick={() => {
                          setEditedId(comment.id)
                          arriveAt(editPlace(comment.id))
                        }}
                      >
                        Edit
                      </Button>
                      <Button
                        variant="ghost"
                        size="extra-small"
                        tone="muted"
                        aria-label="Delete comment"
                        data-agent-confirm="Deletes this comment"
                        onClick={() => void remove(comment.id)}
                      >
                        Delete
                      </Button>
                    </>
                  )}
                </CommentHead>
                {comment.id === editedId ? (
                  <CommentEditor
                    place={editPlace(comment.id)}
                    text={comment.text}
                    onSave={text => save(comment.id, text)}
                    onClose={() => {
                      setEditedId(current => (current === comment.id ? undefined : current))
                      setClosedId(comment.id)
                    }}
                  />
                ) : (
                  <Text style={{ whiteSpace: 'pre-wrap' }}>{comment.text}</Text>
                )}
              </MwStack>
            ))}
        </MwStack>
      )}
      <FailureCallout>{failure}</FailureCallout>
      <CommentForm
        place={place}
        canEdit={canEdit}
        onAdd={(text, requestId) => commands.comment({ projectId, id, text }, { requestId }).result}
      />
    </MwStack>
  )
}

/** Beside the closed editor, "Delete" would be the nearest. */
const focusIfLost = (button: HTMLElement | null) => {
  if (isNothingFocused()) button?.focus()
}

const direct = { direct: true }
const told = ({ text, at }: Comment) => ({ text, at })

type CommentHeadProps = {
  readonly comment: Comment
  readonly author: string
  readonly now: Date
  readonly children: React.ReactNode
}

function CommentHead({ comment, author, now, children }: CommentHeadProps) {
  const { at, editedAt } = comment
  const { label, full, dateTime } = formatWhen(at, now)
  if (isUnsent(comment)) {
    return <Meta>Sending…</Meta>
  }
  return (
    <MwRow gap={2}>
      <Text variant="label">{author}</Text>
      <Meta>
        <Time dateTime={dateTime} title={full}>
          {label}
        </Time>
        {editedAt && ' (edited)'}
      </Meta>
      {children}
    </MwRow>
  )
}

type CommentEditorProps = {
  readonly place: TextPlace
  readonly text: string
  readonly onSave: (text: string) => Promise<boolean>
  readonly onClose: () => void
}

function CommentEditor({ place, text, onSave, onClose }: CommentEditorProps) {
  const edit = useEdit({
    value: text,
    place,
    async onSave(next) {
      if (!(await onSave(next))) throw new Error() // the list says so
      onClose()
    },
  })
  const cancel = () => {
    edit.revert()
    onClose()
  }
  const isBusy = edit.status === 'saving'
  return (
    <MwStack gap={2} {...writesTo(place)}>
      <Textarea
        {...textOnly('a comment')}
        aria-label="Edit comment text"
        maxLength={MAX_COMMENT}
        readOnly={isBusy}
        value={edit.draft}
        onValueChange={next => edit.edit(next)}
      />
      {edit.status === 'overtaken' && (
        <OvertakenNotice theirs={edit.base} onKeepMine={edit.saveOver} onTakeTheirs={cancel} />
      )}
      <MwRow gap={2} justify="end">
        <QuietButton onClick={cancel}>Cancel</QuietButton>
        <Button
          size="small"
          disabled={isBusy || !edit.draft.trim() || edit.status === 'overtaken'}
          data-agent-confirm="Changes your comment"
          onClick={() => (edit.draft.trim() === edit.base ? cancel() : edit.saveDraft())}
        >
          Save
        </Button>
      </MwRow>
    </MwStack>
  )
}

type CommentFormProps = {
  readonly place: TextPlace
  readonly canEdit: boolean
  readonly onAdd: (text: string, requestId: string) => Promise<{ readonly ok: boolean }>
}

/**
 * A comment stands among the others at once. It comes back into the field when it is refused. Whoever may write none any
 * more still gets at what they were writing.
 */
function CommentForm({ place, canEdit, onAdd }: CommentFormProps) {
  const { text, write, take } = useText(place)
  const [hasFailed, setFailed] = useState(false)
  const isShown = useIsShown()
  const submit = async (event: SubmitEvent) => {
    event.preventDefault()
    if (!text.trim()) return
    setFailed(false)
    const taken = take()
    const { ok } = await onAdd(taken.text.trim(), taken.id)
    if (ok) {
      tell('Comment added')
      return taken.told()
    }
    setFailed(true)
    taken.refused()
    if (!isShown()) defaultToaster.error({ title: NOT_ADDED, description: 'Your text is kept.' })
  }
  if (!canEdit && !text.trim()) return null
  return (
    <MwStack as="form" gap={2} {...writesTo(place)} onSubmit={event => void submit(event)}>
      <Textarea
        {...textOnly('a comment')}
        name="comment"
        aria-label="Comment"
        placeholder="Add a comment"
        maxLength={MAX_COMMENT}
        readOnly={!canEdit}
        value={text}
        onValueChange={write}
      />
      {hasFailed && <FailureCallout title={NOT_ADDED}>Your text is still here. Try again in a moment.</FailureCallout>}
      <MwRow justify="end">
        <SmallButton type="submit" disabled={!text.trim() || !canEdit} data-agent-confirm="Comments as you">
          Comment
        </SmallButton>
      </MwRow>
    </MwStack>
  )
}
