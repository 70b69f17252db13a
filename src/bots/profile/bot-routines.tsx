import { LinkButton } from '#design/button/link-button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { formatClockTime } from '#src/lib/time/format-time.ts'
import { LabelledSection } from '#src/people/cards/member-card.tsx'

/** Something that a bot does every day. */
export type Routine = {
  readonly id: string
  readonly text: string
  readonly paused: boolean
  readonly time: string
  readonly timeZone: string
  /** In milliseconds. */
  readonly nextAt?: number
  /** What came of it the last time. */
  readonly last?: string
}

export type BotRoutinesProps = {
  readonly routines: readonly Routine[]
  readonly onRoutinePause: (id: string, paused: boolean) => Promise<void>
  readonly onRoutineDelete: (id: string) => Promise<void>
}

export const BotRoutines = ({ routines, onRoutinePause, onRoutineDelete }: BotRoutinesProps) =>
  routines.length > 0 && (
    <LabelledSection label="Routines">
      <MwStack as="ul" gap={3} padding={0}>
        {routines.map(routine => (
          <li key={routine.id}>
            <Text as="p">{routine.text}</Text>
            <Meta as="p">{routineLine(routine)}</Meta>
            <MwRow gap={3}>
              <LinkButton onClick={() => onRoutinePause(routine.id, !routine.paused)}>
                {routine.paused ? 'Resume' : 'Pause'}
              </LinkButton>
              <LinkButton data-agent-confirm="Deletes this routine" onClick={() => onRoutineDelete(routine.id)}>
                Delete
              </LinkButton>
            </MwRow>
          </li>
        ))}
      </MwStack>
    </LabelledSection>
  )

/** When it comes, and what came of it. */
export function routineLine({ paused, nextAt, time, timeZone, last }: Routine): string {
  const at = nextAt === undefined ? `${time} ${timeZone}` : formatClockTime(nextAt)
  const outcome = last === 'Ran' ? 'Ran last time' : last?.replace(/^Skipped/, 'Skipped last time')
  return [paused ? 'Paused' : `Every day at ${at}`, outcome].filter(Boolean).join(' · ')
}
