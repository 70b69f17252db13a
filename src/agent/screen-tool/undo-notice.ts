import { changeKey, describeChange, sameChangeValue } from '#kit/core/state/change-log.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { onSessionEnd } from '#src/lib/session-scope.ts'
import { createHistory, type History, type HistoryEntry } from '../tools/history.ts'
import { markChanged, unmarkAll } from './changed-marks.ts'
import { screenAgent } from './screen-agent.ts'
import { screenUndoNotice } from './screen-stores.ts'

const OWNER = 'bots'

/** What bots have changed since the person last kept or undid it. */
let changes: { readonly history: History; readonly bots: Set<string>; noted: number } | undefined

export function noteBotChanges() {
  changes ??= { history: createHistory(screenAgent, { keys: ['value', 'checked'] }), bots: new Set(), noted: 0 }
  changes.noted = changes.history.entries().length
}

/** Tells the person what there is to undo, after a call of this bot. */
export function refreshUndoNotice(bot?: string) {
  if (!changes) return
  const made = botChanges(changes.history)
  if (made.length === 0) return dismiss()
  if (bot !== undefined && changes.history.entries().length > changes.noted) changes.bots.add(bot)
  const names = [...changes.bots].join(' and ')
  const count = new Set(made.map(changeKey)).size
  const details = made.map(change => sentence(change, names))
  const summary = count === 1 ? details.at(-1) : undefined
  unmarkAll(OWNER)
  markChanged(OWNER, new Set(made.map(({ ref }) => ref)), names)
  screenUndoNotice.set([
    { id: OWNER, bot: names, count, ...(summary !== undefined && { summary }), details, dismiss, undo },
  ])
}

/** The changes of bots that are in effect, but for those on the way to another value. */
function botChanges(history: History): readonly HistoryEntry[] {
  const made = history
    .entries()
    .filter(({ source, reverted, redacted }) => source === 'agent' && !reverted && !redacted)
  const isUndone = (change: HistoryEntry) => {
    const own = made.filter(other => changeKey(other) === changeKey(change))
    return sameChangeValue(own[0]?.previous, own.at(-1)?.value)
  }
  return made.filter(change => change.reason !== 'drag' && !isUndone(change))
}

function sentence({ label, value }: HistoryEntry, names: string): string {
  const [, ...words] = describeChange({ source: 'agent', component: label, label, value }).split(' ')
  return [names, ...words].join(' ')
}

function dismiss() {
  screenUndoNotice.set([])
  changes?.history.destroy()
  changes = undefined
  unmarkAll(OWNER)
}

onSessionEnd(dismiss)

/** What couldn't be taken back stays in the notice. */
async function undo() {
  const failed = await changes?.history.undoSource('agent')
  if (!failed?.length) return dismiss()
  refreshUndoNotice()
  defaultToaster.error('Couldn’t undo this here. Open the place where it was changed, then try again.')
}
