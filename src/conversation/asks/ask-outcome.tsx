import type { ReactNode } from 'react'
import { MwMessageFoldLineStrong, MwMessageFoldLineTime } from '#design/steps/fold-line.tsx'
import { MwMessageOutcome } from '#design/steps/outcome.tsx'
import { useToday } from '#src/lib/time/clock.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { RecordActor } from '../system-rows/record-line.tsx'
import type { AskCardProps } from './ask-card.tsx'

type AskOutcomeProps = AskCardProps & { readonly state: 'answered' | 'withdrawn'; readonly isNews: boolean }

/** How a question ended, on one line. */
export function AskOutcome(props: AskOutcomeProps) {
  const { state, title, request = title, answer, outcome, isNews } = props
  const today = useToday()
  const when = answer?.at ? formatWhen(answer.at, today) : undefined
  return (
    <MwMessageOutcome
      role={isNews ? 'status' : undefined}
      outcome={state}
      detail={request}
      time={
        when && (
          <MwMessageFoldLineTime dateTime={when.dateTime} full={when.full}>
            {when.label}
          </MwMessageFoldLineTime>
        )
      }
    >
      {outcome ?? <Sentence {...props} />}
    </MwMessageOutcome>
  )
}

function Sentence({ state, asker, askerRender, options, answer }: Omit<AskOutcomeProps, 'isNews'>): ReactNode {
  if (state === 'withdrawn' || !answer) {
    return (
      <>
        <RecordActor render={askerRender}>{asker}</RecordActor> no longer needs an answer
      </>
    )
  }
  const { by, value } = answer
  const choice = options.find(option => option.value === value)?.label ?? value
  return (
    <>
      <MwMessageFoldLineStrong>{by}</MwMessageFoldLineStrong> chose {choice} for {asker}
    </>
  )
}
