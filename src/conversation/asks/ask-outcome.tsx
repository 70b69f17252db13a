import type { ReactNode } from 'react'
import { MwMessageFoldLineStrong, MwMessageFoldLineTime } from '#design/steps/fold-line.tsx'
import { MwMessageOutcome } from '#design/steps/outcome.tsx'
import { RecordActor } from '../system-rows/record-line.tsx'
import type { AskCardProps } from './ask-card.tsx'

type AskOutcomeProps = AskCardProps & { readonly state: 'answered' | 'withdrawn' }

/** How a question ended, on one line. */
export function AskOutcome(props: AskOutcomeProps) {
  const { state, title, request = title, answer, outcome } = props
  const { label, dateTime, full } = answer?.time ?? {}
  return (
    <MwMessageOutcome
      outcome={state}
      detail={request}
      time={
        label && (
          <MwMessageFoldLineTime dateTime={dateTime} full={full}>
            {label}
          </MwMessageFoldLineTime>
        )
      }
    >
      {outcome ?? <Sentence {...props} />}
    </MwMessageOutcome>
  )
}

function Sentence({ state, asker, askerRender, options, answer }: AskOutcomeProps): ReactNode {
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
