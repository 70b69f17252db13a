import { AgentError } from '../finding/agent-error.ts'

/** What counts of a component that holds a number, or several such as a slider's thumbs. */
export type NumberTaker = {
  /** How messages name it: "Volume (c3)" and "slider c3". */
  readonly called: string
  readonly kind: string
  readonly value: unknown
  readonly min: unknown
  readonly max: unknown
  readonly canOpen: boolean
}

const LEADING_NUMBER = /^\s*[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?/i
/** A sign between digits may part thousands or decimals, depending on the reader. */
const MORE_DIGITS = /^[\s,.'’]+\d/

/** The value that `setValue` gives the component; texts are read as far as they are clear. */
export function numberArgument(taker: NumberTaker, given: unknown): unknown {
  const { called, value } = taker
  const count = Array.isArray(value) ? value.length : 0
  const read = typeof given === 'string' ? readNumber(taker, given) : given
  const asked = count === 1 && typeof read === 'number' ? [read] : read
  if (count > 0) {
    const isFitting = Array.isArray(asked) && asked.length === count && asked.every(Number.isFinite)
    const what = count === 1 ? 'a number' : `a list of ${count} numbers, one for each thumb`
    if (!isFitting) throw new AgentError(`setValue on ${called} takes ${what}.`)
  } else if (asked !== null && typeof asked !== 'string' && !Number.isFinite(asked)) {
    throw new AgentError(`setValue on ${called} takes a number.`)
  }
  checkRange(taker, asked)
  return asked
}

function readNumber({ kind, canOpen }: NumberTaker, text: string): unknown {
  const [leading] = LEADING_NUMBER.exec(text) ?? []
  const rest = text.slice(leading?.length ?? 0)
  // A component that opens has items, and their labels may begin with a number.
  if (canOpen && (leading === undefined || rest.trim())) return text
  if (leading === undefined || MORE_DIGITS.test(rest)) throw new AgentError(`${kind} takes a number.`)
  return Number(leading)
}

function checkRange({ called, min, max }: NumberTaker, asked: unknown) {
  const low = isNumber(min) ? min : -Infinity
  const high = isNumber(max) ? max : Infinity
  const beyond = [asked].flat().find(number => isNumber(number) && (number < low || number > high))
  if (beyond === undefined) return
  const bounds = !isNumber(max) ? `of ${low} or more` : !isNumber(min) ? `of ${high} or less` : `from ${low} to ${high}`
  throw new AgentError(`setValue on ${called} takes a number ${bounds}, not ${Number(beyond)}.`)
}

export const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)
