import { makerLeftReason, type Firing } from '#modules/trigger/data.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { isFailedRun } from '../timeline/timeline-entries.ts'

const MAX_NAME = 60

/** How a schedule that didn't run is told; nothing for any other run. */
export function failedRunLook(firing: Firing, person: string) {
  if (!isFailedRun(firing)) return undefined
  const { id, name, what, why = 'It didn’t run.', at } = firing
  const line = `Didn’t run: ${shortName(name ?? what)}.`
  const run = { id, time: at }
  if (why !== `${makerLeftReason}.`) return { ...run, line, state: 'Error', why }
  return {
    ...run,
    line: `${line} ${person} set it up and has left the project.`,
    state: 'Paused',
    why: 'It is paused. Later runs are skipped until someone who can change schedules takes it over.',
  }
}

/** Cut at the end of a word, if there is one. */
function shortName(text: string): string {
  const name = text.replace(/\s+/g, ' ').trim()
  if (name.length <= MAX_NAME) return name
  const cut = cutText(name, MAX_NAME)
  const whole = name[MAX_NAME] === ' ' ? cut : cut.replace(/\s+\S*$/, '')
  return `${whole.trimEnd()}…`
}
