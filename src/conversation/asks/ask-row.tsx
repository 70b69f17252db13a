import type { Ask } from '#modules/ask/data.ts'
import { askRecords } from '#modules/ask/records.ts'
import { projectOfPlace } from '#modules/project/place.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { useTimeoutNote } from '../composer/timeout.ts'
import { RecordNotice } from '../timeline-rows/record-notice.tsx'
import { SOME_THREAD, useThreadTitles } from '../timeline-rows/thread-titles.ts'
import { useEnvironmentSteps } from '../timeline-rows/use-environment-steps.ts'
import type { TimelinePlace } from '../timeline/project-place.ts'
import { AskCard } from './ask-card.tsx'
import { askLook } from './ask-look.ts'
import { SetupCard } from './setup-card.tsx'
import { useAskCommands } from './use-ask-commands.ts'

type AskRowProps = {
  readonly id: string
  /** Where it was asked. Within the project, its news come with the project's. */
  readonly placeId?: string
  readonly place: TimelinePlace
}

/** What a thread, a coordinator or a bot asks people. */
export function AskRow({ id, placeId, place }: AskRowProps) {
  const { collections } = useRecords(askRecords)
  const isHere = placeId !== undefined && projectOfPlace(placeId) === place.projectId
  const { data, status } = useRows(collections.Ask, isHere ? { id, placeId } : { id })
  const [ask] = data
  if (!ask) return <RecordNotice status={status} />
  return ask.setup ? (
    <SetupCard ask={ask} personName={place.personName} readOnly={place.readOnly} />
  ) : (
    <Asked ask={ask} place={place} />
  )
}

function Asked({ ask, place }: { readonly ask: Ask; readonly place: TimelinePlace }) {
  const { id, options } = ask
  const { projectId, personName, inThread, threadPath, readOnly } = place
  const { name: asker, threadId } = useAsker(ask, place)
  const steps = useEnvironmentSteps(projectId)
  const { answer } = useAskCommands(id)
  const timeoutNote = useTimeoutNote()
  const stepOf = (value: string | undefined) => options.find(option => option.value === value)?.step
  return (
    <AskCard
      {...askLook(ask, { asker, personName, inThread, steps })}
      askerRender={threadId !== undefined && !inThread ? <a href={threadPath(threadId)} /> : undefined}
      blocked={timeoutNote ?? (readOnly ? 'Only people who can edit this project can answer it.' : undefined)}
      onAnswer={value => {
        const step = stepOf(value)
        return step ? steps[step]?.() : answer({ value })
      }}
      onAnswerMany={values => {
        const step = values.length === 1 && stepOf(values[0])
        return step ? steps[step]?.() : answer({ values: [...values] })
      }}
    />
  )
}

/** Who asks, and which thread that is when it can be opened. */
function useAsker({ askedBy: { kind, id } }: Ask, { projectId, projectName, botName }: TimelinePlace) {
  const titleOf = useThreadTitles(kind === 'thread' ? projectId : undefined)
  if (kind !== 'thread') return { name: (kind === 'bot' && botName?.(id)) || projectName }
  const title = titleOf(id)
  return title ? { name: title, threadId: id } : { name: SOME_THREAD }
}
