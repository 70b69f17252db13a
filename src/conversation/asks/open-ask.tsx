import { type ReactNode, useId } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { MwButtonLabel } from '#design/button/button-text.tsx'
import { Button, QuietButton } from '#design/button/button.tsx'
import { MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription } from '#design/notices/callout.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwMessageApproval, MwMessageApprovalTitle } from '#design/steps/approval.tsx'
import { Caption, Meta, Text } from '#design/type/text.tsx'
import { RecordActor } from '../system-rows/record-line.tsx'
import type { AskCardProps } from './ask-card.tsx'
import { AskChoices } from './ask-choices.tsx'
import { AskInWords } from './ask-in-words.tsx'
import { type AskAnswer, useAskAnswer } from './use-ask-answer.ts'

/** The question as a card of its own in a conversation. */
export function ButtonsAsk(props: AskCardProps) {
  const { asker, askerRender, title, byline, request, reason, options, blocked, multiple, footer } = props
  const id = useId()
  const answer = useAskAnswer(props)
  const blockedId = blocked === undefined ? undefined : `${id}-blocked`
  const questionId = request ? `${id}-question` : undefined
  return (
    <MwMessageApproval aria-labelledby={`${id}-title`} onKeyDown={answer.onKeyDown}>
      <MwMessageApprovalTitle id={`${id}-title`} icon="shieldWarning">
        {title ?? <AskerWants asker={asker} askerRender={askerRender} />}
      </MwMessageApprovalTitle>
      {byline && <Note>{byline}</Note>}
      {request && (
        <Text as="p" id={questionId}>
          {request}
        </Text>
      )}
      {reason && <Note>{reason}</Note>}
      <FailureCallout>{answer.problem}</FailureCallout>
      <AskChoices
        options={options}
        asker={asker}
        multiple={multiple}
        answer={answer}
        blockedId={blockedId}
        questionId={questionId}
      />
      {multiple && <SendSelected asker={asker} answer={answer} />}
      <Blocked id={blockedId}>{blocked}</Blocked>
      {footer}
    </MwMessageApproval>
  )
}

/** The question as one of several in a list. */
export function ListAsk(props: AskCardProps) {
  const { asker, title, byline, request, reason, options, blocked, multiple } = props
  const { source, textAnswer, footer, onSkip } = props
  const id = useId()
  const answer = useAskAnswer(props)
  const blockedId = blocked === undefined ? undefined : `${id}-blocked`
  const questionId = request ? `${id}-question` : undefined
  return (
    <MwStack role="group" aria-label={title ?? `${asker} wants to`} gap={2} onKeyDown={answer.onKeyDown}>
      {source && <Meta>{source}</Meta>}
      {request && (
        <MwItemTitle id={questionId} wrap>
          {request}
        </MwItemTitle>
      )}
      {byline && <Note>{byline}</Note>}
      {reason && <Note>{reason}</Note>}
      <AskChoices
        options={options}
        asker={asker}
        multiple={multiple}
        layout="list"
        answer={answer}
        blockedId={blockedId}
        questionId={questionId}
      />
      {multiple && <SendSelected asker={asker} answer={answer} />}
      {textAnswer && blocked === undefined && <AskInWords {...textAnswer} answer={answer} />}
      <Blocked id={blockedId}>{blocked}</Blocked>
      <FailureCallout>{answer.problem}</FailureCallout>
      {(footer || onSkip) && (
        <MwRow gap={2}>
          {footer}
          {onSkip && (
            <QuietButton disabled={answer.isPending} onClick={onSkip}>
              Skip
            </QuietButton>
          )}
        </MwRow>
      )}
    </MwStack>
  )
}

const AskerWants = ({ asker, askerRender }: Pick<AskCardProps, 'asker' | 'askerRender'>) => (
  <MwButtonLabel>
    <RecordActor render={askerRender}>{asker}</RecordActor> wants to
  </MwButtonLabel>
)

const Note = ({ children }: { readonly children: ReactNode }) => <Caption as="p">{children}</Caption>

const Blocked = ({ id, children }: { readonly id: string | undefined; readonly children: ReactNode }) =>
  id !== undefined && (
    <Callout id={id}>
      <MwCalloutDescription>{children}</MwCalloutDescription>
    </Callout>
  )

function SendSelected({ asker, answer }: { readonly asker: string; readonly answer: AskAnswer }) {
  const { selected, isBlocked, isPending, isSending, sendSelected } = answer
  return (
    <Button
      size="small"
      variant={selected.length > 0 ? 'primary' : 'secondary'}
      disabled={selected.length === 0 || isBlocked}
      aria-disabled={isPending || undefined}
      aria-busy={isSending}
      aria-label={`Send answers: ${asker}`}
      data-agent-confirm="Sends the picked answers."
      onClick={() => !isPending && sendSelected()}
      style={{ alignSelf: 'start' }}
    >
      <MwButtonSpinner />
      {selected.length > 1 ? `Send ${selected.length} answers` : 'Send'}
    </Button>
  )
}
