import { isRecord } from '#core/json-schema.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { errorText } from '../components/error-text.ts'
import { createQueue } from '#src/lib/in-turn.ts'
import { actOnScreen } from './act-on-screen.ts'
import { takePersonChanges, watchPersonChanges } from './person-changes.ts'
import { readScreen } from './read-screen.ts'
import { type ScreenCall, whileRunning } from './running-call.ts'
import { screenAgent } from './screen-agent.ts'
import { shortenScreenOutput } from './shorten-output.ts'
import { suggestValues } from './suggest-values.ts'

const USUAL_LIMIT = 38_000
const enqueue = createQueue()

/** Runs a bot's call on this page, one after the other, and answers in JSON. What goes wrong is told as its `error`. */
export const runScreenCall = (call: ScreenCall, signal: AbortSignal, limit = USUAL_LIMIT): Promise<string> =>
  enqueue(() =>
    whileRunning(call, async () => {
      watchPersonChanges(screenAgent)
      try {
        signal.throwIfAborted()
        const result = await run(call, signal)
        return shortenScreenOutput({ result, changes: takePersonChanges() }, limit)
      } catch (error) {
        return shortenScreenOutput({ error: errorText(error) ?? String(error) }, limit)
      }
    }),
  )

function run(call: ScreenCall, signal: AbortSignal): Promise<unknown> {
  const input = readInput(call.input)
  if (call.call === 'read') return readScreen(input)
  return call.call === 'act' ? actOnScreen(call, input, signal) : suggestValues(call, input)
}

function readInput(text: string): Readonly<Record<string, unknown>> {
  const input = parseJson(text)
  return isRecord(input) ? input : {} // it asks for nothing in particular
}
