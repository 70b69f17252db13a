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

/** The answer to a bot as JSON, and whether the page could do at all what it was asked for. */
export type ScreenAnswer = { readonly ok: boolean; readonly output: string }

const USUAL_LIMIT = 38_000
const enqueue = createQueue()

/** Runs a bot's call on this page, one after the other. What goes wrong is told in the answer. */
export const runScreenCall = (call: ScreenCall, signal: AbortSignal, limit = USUAL_LIMIT): Promise<ScreenAnswer> =>
  enqueue(() =>
    whileRunning(call, async () => {
      watchPersonChanges(screenAgent)
      try {
        signal.throwIfAborted()
        const result = await run(call, signal)
        return { ok: true, output: shortenScreenOutput({ result, changes: takePersonChanges() }, limit) }
      } catch (error) {
        return { ok: false, output: shortenScreenOutput({ error: errorText(error) ?? String(error) }, limit) }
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
