import { useState } from 'react'
import { OutlineButton, QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MutedText } from '#design/type/text.tsx'
import type { Card } from '#modules/card/data.ts'
import { cardRecords } from '#modules/card/records.ts'
import { isFailure } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { NameOrButton } from './card-ref.tsx'
import type { CardSurroundings } from './card-surroundings.ts'
import { CardAddition } from './link-picker.tsx'

type CardThreadsProps = {
  readonly card: Card
  readonly canEdit: boolean
  readonly surroundings: CardSurroundings
}

/** The threads that work on a card. */
export function CardThreads({ card, canEdit, surroundings }: CardThreadsProps) {
  const { threads, threadTitle, threadMark, threadPullRequest, onOpenThread, onStartThread } = surroundings
  const { commands } = useRecords(cardRecords)
  const [hasFailed, setFailed] = useState(false)
  const attempt = async (change: () => Promise<unknown>) => {
    setFailed(false)
    try {
      await change()
    } catch (error) {
      // The line says all that a person can do about it.
      setFailed(isFailure(error))
    }
  }
  const { projectId, id, threadIds } = card
  const change = (command: 'addThread' | 'removeThread', threadId: string) =>
    attempt(() => settleCommand(commands[command]({ projectId, id, threadId }, { direct: true })))
  const [isStarting, start] = useBusy(() => attempt(async () => onStartThread?.(card)))
  const others = threads.filter(thread => !threadIds.includes(thread.id))
  return (
    <MwStack gap={2}>
      {threadIds.length === 0 ? (
        <MutedText>No thread is working this card.</MutedText>
      ) : (
        <MwStack as="ul" gap={2} padding={0} aria-label="Threads">
          {threadIds.map(threadId => {
            const title = threadTitle(threadId)
            return (
              <MwRow key={threadId} as="li" gap={2}>
                <MwIcon name="message" size="small" />
                <NameOrButton onClick={onOpenThread && (() => onOpenThread(threadId))}>
                  {title ?? 'A thread'}
                </NameOrButton>
                {threadMark?.(threadId)}
                {threadPullRequest?.(threadId)}
                {canEdit && (
                  <QuietButton
                    tone="muted"
                    aria-label={`Take ${title ?? 'the thread'} off this card`}
                    onClick={() => void change('removeThread', threadId)}
                  >
                    Take off
                  </QuietButton>
                )}
              </MwRow>
            )
          })}
        </MwStack>
      )}
      {canEdit && (onStartThread || others.length > 0) && (
        <MwRow gap={2}>
          {onStartThread && (
            <OutlineButton disabled={isStarting} onClick={() => void start()}>
              <MwIcon name="plus" size="small" />
              {isStarting ? 'Starting thread…' : 'Start thread'}
            </OutlineButton>
          )}
          {others.length > 0 && (
            <CardAddition
              label="Put a thread on this card"
              placeholder="Put a thread on this card"
              options={others.map(thread => ({ value: thread.id, label: thread.title }))}
              onPick={threadId => void change('addThread', threadId)}
            />
          )}
        </MwRow>
      )}
      {hasFailed && <FailureCallout>Couldn’t change the threads. Try again in a moment.</FailureCallout>}
    </MwStack>
  )
}
