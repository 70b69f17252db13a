import { useState } from 'react'
import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { GenerativeLoader } from '#design/indicators/generative-loader.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Message, MwMessageBody } from '#design/message/message.tsx'
import { MwMessageRoute } from '#design/steps/route.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import type { Thread } from '#modules/thread/data.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { toastFailure } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { SessionList } from '#src/conversation/session-pane/session-pane.tsx'
import { sessionRows } from '#src/conversation/session-pane/session-rows.tsx'
import { threadPath } from '#src/navigation/thread-paths.ts'
import { isHiddenSideQuestion, sideQuestionState, sideQuestionWords } from '#src/places/projects/side-questions.ts'
import { shortTitle } from '#src/places/projects/thread-commands.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { SideAnswerList } from './side-answer.tsx'
import { threadChipLook } from './thread-chip.ts'

type StartedThreadsProps = {
  readonly threads: readonly Thread[]
  /** Without one, answers aren't shown here. */
  readonly viewerId?: string
  readonly canEdit: boolean
}

/** The forks of a thread and the side questions that were asked in it. */
export const StartedThreads = ({ threads, viewerId, canEdit }: StartedThreadsProps) =>
  threads.map(thread => (
    <MwStack key={thread.id} gap={1}>
      {isHiddenSideQuestion(thread) && <SideQuestionText thread={thread} asMessage={viewerId !== undefined} />}
      <StartedThread thread={thread} viewerId={viewerId} canEdit={canEdit} />
      <SideQuestionControls thread={thread} canEdit={canEdit} />
    </MwStack>
  ))

type StartedThreadProps = Omit<StartedThreadsProps, 'threads'> & { readonly thread: Thread }

function StartedThread({ thread, viewerId, canEdit }: StartedThreadProps) {
  const { icon, state, label, title } = threadChipLook(thread)
  const path = threadPath(thread.id)
  const mark = icon === 'spinner' ? <GenerativeLoader size="small" /> : <MwIcon name={icon} size="small" />
  const status = label ? (
    <>
      {mark} {label}
    </>
  ) : (
    <span role="img" aria-label={state}>
      {mark}
    </span>
  )
  const isQuestion = isHiddenSideQuestion(thread)
  const name = isQuestion ? 'Side question' : title
  if (!isQuestion || viewerId === undefined || sideQuestionState(thread) === 'failed') {
    const link = (
      <a href={path} className={mwMarkdownClasses.a}>
        {name}
      </a>
    )
    return <MwMessageRoute title={link} status={status} />
  }
  return (
    <MwMessageRoute title={name} status={status}>
      <SideAnswerList thread={thread} viewerId={viewerId} />
      <MwRow gap={3}>
        {canEdit && <TurnIntoThread thread={thread} />}
        <a href={path} className={mwMarkdownClasses.a}>
          Open {name}
        </a>
      </MwRow>
    </MwMessageRoute>
  )
}

function TurnIntoThread({ thread }: { readonly thread: Thread }) {
  const { commands } = useRecords(threadRecords)
  if (sideQuestionState(thread)) return null
  return (
    <SmallButton onClick={() => toastFailure(settleCommand(commands.takeWork({ id: thread.id }, { direct: true })))}>
      Turn into a thread
    </SmallButton>
  )
}

function SideQuestionControls({ thread, canEdit }: Pick<StartedThreadProps, 'thread' | 'canEdit'>) {
  const { id } = thread
  const { commands } = useRecords(threadRecords)
  const state = sideQuestionState(thread)
  if (!state) return null
  const [action, label] = state === 'failed' ? (['reopen', 'Try again'] as const) : (['stop', 'Stop'] as const)
  return (
    <MwRow gap={2}>
      {state !== 'working' && <MutedText>{sideQuestionWords[state]}</MutedText>}
      {canEdit && state !== 'stopped' && (
        <QuietButton onClick={() => toastFailure(settleCommand(commands[action]({ id }, { direct: true })))}>
          {label}
        </QuietButton>
      )}
    </MwRow>
  )
}

/** What was asked. A long question is cut until somebody wants all of it. */
function SideQuestionText({ thread, asMessage }: { readonly thread: Thread; readonly asMessage: boolean }) {
  const { id, title } = thread
  const [isWhole, setWhole] = useState(false)
  const whole = useRecordsView(threadRecords, 'view', isWhole ? { id } : undefined).data?.brief ?? title
  const short = shortTitle(title)
  const isCut = short !== title.trim() || title.endsWith('…')
  const word = isWhole ? 'Show less' : 'Show all'
  const text = isWhole ? whole : short
  const more = isCut && (
    <LinkButton
      aria-expanded={isWhole}
      aria-label={`${word} of the side question: ${short}`}
      onClick={() => setWhole(!isWhole)}
    >
      {word}
    </LinkButton>
  )
  if (!asMessage) {
    return (
      <MwStack gap={1} align="start">
        <Text as="p">{text}</Text>
        {more}
      </MwStack>
    )
  }
  return (
    <SessionList>
      <sessionRows.Person
        rowKey={`side:${id}`}
        id={id}
        by={thread.requestedBy}
        at={thread.createdAt}
        text={text}
        sending={false}
        failed={false}
        files={noFiles}
      />
      {more && (
        <Message>
          <MwMessageBody>{more}</MwMessageBody>
        </Message>
      )}
    </SessionList>
  )
}

const noFiles: readonly never[] = []
