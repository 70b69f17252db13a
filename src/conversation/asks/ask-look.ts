import type { Ask } from '#modules/ask/data.ts'
import type { Steps } from '../timeline-rows/use-environment-steps.ts'
import type { AskCardProps } from './ask-card.tsx'

type Around = {
  readonly asker: string
  readonly personName: (personId: string) => string
  /** The thread that shows it is the one that asks. */
  readonly inThread?: boolean
  /** What this person can do in place of answering. */
  readonly steps: Steps
}

/** How the card shows a question as it is stored. */
export function askLook(ask: Ask, around: Around): AskCardProps {
  const { title, request, reason, options, multiple, askedFor } = ask
  const { asker, personName, inThread = false, steps } = around
  return {
    asker,
    ...(!title && inThread ? { title: request } : { title, request }),
    reason,
    byline: askedFor && `Asked by ${personName(askedFor)}`,
    options: options.map(({ value, label, recommended, step }) => ({
      value,
      label,
      recommended,
      ...(step && { alone: true, disabled: !Object.hasOwn(steps, step) }),
    })),
    multiple,
    ...endOf(ask, around),
  }
}

type End = Pick<AskCardProps, 'state' | 'answer' | 'outcome'>

function endOf({ state, answer, closedBy, outcome, options }: Ask, { personName, inThread = false }: Around): End {
  const end = state === 'answered' ? answer : state === 'withdrawn' ? closedBy : undefined
  if (end) {
    const { by, values, at } = end
    const value = values.map(chosen => options.find(option => option.value === chosen)?.label ?? chosen).join(', ')
    const name = personName(by)
    return {
      state: 'answered',
      answer: { by: name, value, at },
      // In the thread it goes without saying for whom.
      ...(inThread && { outcome: `${name} chose ${value}` }),
    }
  }
  if (state === 'waiting') return { state }
  if (outcome) return { state: 'withdrawn', outcome: `No longer needed: ${outcome}` }
  return { state: 'withdrawn', ...(inThread && { outcome: 'No longer needed' }) }
}
