import { isRecord } from '#core/json-schema.ts'
import { applyChanges, type ChangeToApply } from '../tools/apply-changes.ts'
import { markChanged, unmarkAll } from './changed-marks.ts'
import { fittingText } from './fitting-text.ts'
import type { ScreenCall } from './running-call.ts'
import { screenAgent } from './screen-agent.ts'
import { append, removeById, screenSuggestions } from './screen-stores.ts'

/** Puts values on controls, for the person to keep or revert. */
export async function suggestValues({ id, bot }: ScreenCall, input: Readonly<Record<string, unknown>>) {
  const shown = screenAgent.snapshot()
  const given: readonly unknown[] = Array.isArray(input.changes) ? input.changes : []
  const wanted = given.filter(isChange)
  const { applied, revert } = await applyChanges(
    screenAgent,
    wanted.map(change => {
      const { ref, key = 'value', value } = change
      return key === 'value' ? { ...change, value: fittingText(shown, ref, value) } : change
    }),
  )
  if (applied.length > 0) {
    const end = () => {
      removeById(screenSuggestions, id)
      unmarkAll(id)
    }
    markChanged(id, new Set(applied.map(({ ref }) => ref)), bot)
    append(screenSuggestions, {
      id,
      bot,
      note: typeof input.note === 'string' ? input.note : '',
      count: applied.length,
      keep: end,
      revert: () => {
        end()
        void revert()
      },
    })
  }
  return {
    applied: applied.map(({ ref, key, value }) => ({ ref, key, value })),
    skipped: given.length - applied.length,
    shown:
      applied.length > 0
        ? 'They see your note with Keep and Revert. What they pick shows up under changes in your next screen call.'
        : 'Nothing went on. Read the screen and check the refs.',
  }
}

const isChange = (change: unknown): change is ChangeToApply =>
  isRecord(change) && typeof change.ref === 'string' && (change.key === undefined || typeof change.key === 'string')
