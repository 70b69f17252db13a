import type { ChangeReason } from '#kit/core/state/change-source.ts'
import type { EditorAdapter, EditorEvent, TextRange } from '../editor-adapter.ts'
import { type FoundTrigger, findTrigger, isValidQuery, normalizeFullwidth, triggerWindow } from './find-trigger.ts'
import type { ArgumentValues, TriggerItem, TriggerMatch, TriggerRule } from './trigger-rule.ts'

/** What is being suggested: items for a trigger, or values for an argument of the chosen item. */
export type TriggerLevel = {
  readonly rule: number
  readonly match: TriggerMatch
  readonly queryStart: number
  /** Where each argument began; the last one is being typed. */
  readonly starts: readonly number[]
  readonly values: ArgumentValues
  /** The chosen item, while its arguments are collected. */
  readonly item?: TriggerItem
  /** Another item is chosen without a trigger in the text. */
  readonly continued?: boolean
}
export type LevelCause = {
  readonly query: string
  readonly reason: ChangeReason
  readonly openReason?: ChangeReason
  readonly event?: Event
}
type Dismissed = { readonly trigger: string } & TextRange
type Setup = {
  readonly editor: () => EditorAdapter | undefined
  readonly rules: () => readonly TriggerRule[]
  /** The edit is the menu's own. */
  readonly isWriting: () => boolean
  readonly apply: (level: TriggerLevel, cause: LevelCause) => void
  readonly close: (reason: ChangeReason, event?: Event) => void
}
type InputEdit = Extract<EditorEvent, { readonly type: 'input' }>
export type TriggerLevels = ReturnType<typeof createTriggerLevels>

/** Follows the triggers in an editor, with every edit and every move of the caret. */
export function createTriggerLevels({ editor, rules, isWriting, apply, close }: Setup) {
  let current: TriggerLevel | undefined
  /** Triggers that typing doesn't open again. */
  let dismissed: readonly Dismissed[] = []

  const caret = () => {
    const selection = editor()?.selection()
    return selection && selection.start === selection.end ? selection.start : undefined
  }
  const textFrom = (offset: number) => {
    const end = caret()
    return end === undefined || end < offset ? undefined : editor()?.textBefore(end - offset)?.text
  }
  const matchAtCaret = () => {
    const before = caret() === undefined ? undefined : editor()?.textBefore(triggerWindow(rules()))
    return before && findTrigger(before.text, before.offset, rules())
  }

  const enter = (level: TriggerLevel, cause: LevelCause) => {
    current = level
    apply(level, cause)
  }
  const enterMatch = (found: FoundTrigger, cause: Omit<LevelCause, 'query'>) =>
    enter(levelOf(found), { ...cause, query: found.match.query })
  const end = (reason: ChangeReason, event?: Event, { dismiss = false } = {}) => {
    const level = current
    if (!level) return
    if (dismiss && !level.continued) {
      const { trigger, start, end: matchEnd } = level.match
      dismissed = [...dismissed, { trigger, start, end: Math.max(matchEnd, caret() ?? 0) }]
    }
    current = undefined
    close(reason, event)
  }

  /** The person deleted more than what was asked for last. */
  const stepBack = (level: TriggerLevel) => {
    const starts = level.starts.slice(0, -1)
    const queryStart = starts.at(-1)
    if (queryStart !== undefined) {
      const { [level.item?.arguments?.[starts.length - 1]?.name ?? '']: _reopened, ...values } = level.values
      return enter(
        { ...level, starts, queryStart, values },
        { query: textFrom(queryStart) ?? '', reason: 'input-change' },
      )
    }
    const found = level.continued ? undefined : matchAtCaret()
    if (found) enterMatch(found, { reason: 'input-change' })
    else end('input-change')
  }
  const followQuery = (level: TriggerLevel, isByUser: boolean) => {
    const at = caret()
    if (at === undefined) return end('input-change')
    if (at < level.queryStart) return isByUser ? stepBack(level) : end('input-change')
    const query = textFrom(level.queryStart) ?? ''
    const rule = rules()[level.rule]
    const isOver = query.includes('\n') || (level.continued && rule && !isValidQuery(normalizeFullwidth(query), rule))
    if (isOver) return end('input-change')
    enter({ ...level, match: { ...level.match, end: at } }, { query, reason: 'input-change' })
  }
  const followTrigger = ({ range, inserted, user }: InputEdit) => {
    const found = matchAtCaret()
    if (!found) return end('input-change')
    const { match } = found
    const isSame = (other: Pick<TriggerMatch, 'trigger' | 'start'>) =>
      other.start === match.start && other.trigger === match.trigger
    const isTyped = user && range.start <= match.end && range.start + inserted.length >= match.start
    const isWanted = !dismissed.some(isSame) && (isTyped || (current && isSame(current.match)))
    if (isWanted) enterMatch(found, { reason: 'input-change' })
    else end('input-change')
  }
  const followCaret = (level: TriggerLevel) => {
    const at = caret()
    const isInQuery = at !== undefined && at >= level.queryStart
    const isTrigger = level.item || level.continued || matchAtCaret()?.match.start === level.match.start
    if (!isInQuery || !isTrigger) end('caret-move')
  }

  return {
    current: () => current,
    caret,
    textFrom,
    enter,
    end,
    /** Opens the suggestions of the trigger at the caret again, if there is one. */
    reopen: (reason: ChangeReason, event?: Event): boolean => {
      const found = matchAtCaret()
      if (!found) return false
      dismissed = dismissed.filter(({ start }) => start !== found.match.start)
      enterMatch(found, { reason: reason === 'shortcut' ? 'input-change' : 'imperative', openReason: reason, event })
      return true
    },
    onEditorChange: (event: EditorEvent) => {
      if (event.type === 'input') dismissed = shiftDismissed(dismissed, event)
      if (isWriting() || editor()?.composing) return
      if (event.type === 'selection') {
        if (current) followCaret(current)
      } else if (event.type === 'input') {
        if (current?.item || current?.continued) followQuery(current, event.user)
        else followTrigger(event)
      }
    },
  }
}

const levelOf = ({ rule, match }: FoundTrigger): TriggerLevel => ({
  rule,
  match,
  queryStart: match.start + match.trigger.length,
  starts: [],
  values: {},
})

/** Keeps the places of dismissed triggers through an edit; an edit of the trigger itself forgets it. */
export function shiftDismissed(
  dismissed: readonly Dismissed[],
  { range, inserted }: Pick<InputEdit, 'range' | 'inserted'>,
): readonly Dismissed[] {
  const growth = inserted.length - (range.end - range.start)
  return dismissed.flatMap(place => {
    const { trigger, start, end } = place
    const queryStart = start + trigger.length
    if (range.end <= start) return { trigger, start: start + growth, end: end + growth }
    if (range.start < queryStart) return []
    return range.start <= end ? { trigger, start, end: Math.max(queryStart, end + growth) } : place
  })
}
