import { isGroup, isSeparator } from '#kit/behaviours/list-data.ts'
import type { ListEntry } from '#kit/behaviours/list-entry.ts'
import { isAwaited } from '#kit/core/state/run-action.ts'
import type { EditorAdapter, TextRange } from '../editor-adapter.ts'
import type { TokenContent } from '../token-input/token-value.ts'
import { createSelectDetails } from './select-details.ts'
import { defaultTriggerInsertion } from './trigger-insertion.ts'
import type { TriggerLevel, TriggerLevels } from './trigger-levels.ts'
import type { SelectTrigger, TriggerData, TriggerItem, TriggerRule } from './trigger-rule.ts'

type How = { readonly tab?: boolean }
type Setup = {
  readonly levels: TriggerLevels
  readonly editor: () => EditorAdapter | undefined
  readonly options: () => { readonly triggers?: readonly TriggerRule[]; readonly onSelect?: SelectTrigger }
  readonly items: () => TriggerData | undefined
  readonly find: (key: string) => ListEntry | undefined
  /** The key of the highlighted suggestion, while the menu is open. */
  readonly highlighted: () => string | null
  /** What the page gave the part that shows an item. */
  readonly itemProps: (key: string) => { readonly onSelect?: SelectTrigger }
  readonly toKey: (value: unknown) => string
  /** Told of a choice that isn't finished yet. */
  readonly waiting: (pending: PromiseLike<unknown>) => void
}

/** Writes chosen suggestions into the editor, after their arguments were collected. */
export function createTriggerChooser(setup: Setup) {
  const { levels, editor, options, toKey } = setup
  let isWriting = false

  const write = (range: TextRange, content: TokenContent, pending?: PromiseLike<unknown>): boolean => {
    isWriting = true
    try {
      return editor()?.replace(range, content, { pending }) ?? false
    } finally {
      isWriting = false
    }
  }
  const itemOfKey = (key: string): TriggerItem | undefined => {
    const items = (setup.items() ?? []).flatMap(entry =>
      isGroup(entry) ? entry.items : isSeparator(entry) ? [] : entry,
    )
    for (const entry of items) {
      const item = typeof entry === 'string' ? { value: entry, label: entry } : entry
      if (toKey(item.value) === key) return item
    }
    const entry = setup.find(key)
    if (!entry) return undefined
    const { value, label, keywords, disabled } = entry
    return { value, label, keywords, disabled, onSelect: setup.itemProps(key).onSelect }
  }

  const choose = (key: string, event?: Event, { tab }: How = {}) => {
    const level = levels.current()
    if (!level) return
    if (level.item) return accept(event, { tab, key })
    const item = itemOfKey(key)
    const caret = levels.caret()
    if (!item || item.disabled || caret === undefined) return
    if (!item.arguments?.length) return finish(level, item, caret, event, tab)
    const { trigger, start } = level.match
    const text = `${trigger}${item.label} `
    write({ start, end: caret }, text)
    const queryStart = start + text.length
    const match = { ...level.match, end: queryStart }
    levels.enter(
      { ...level, match, item, queryStart, starts: [queryStart] },
      { query: '', reason: 'item-press', event },
    )
  }

  /** Takes the argument that is being typed: the chosen suggestion, else the text. */
  const accept = (event?: Event, { tab, key = setup.highlighted() }: How & { readonly key?: string | null } = {}) => {
    const level = levels.current()
    const caret = levels.caret()
    const all = level?.item?.arguments ?? []
    const argument = level && all[level.starts.length - 1]
    if (!level?.item || !argument || caret === undefined) return
    const typed = levels.textFrom(level.queryStart)?.trim() ?? ''
    const suggestion = key === null ? undefined : itemOfKey(key)
    const value = key ?? (argument.allowCustomValue === false ? '' : typed)
    if (suggestion?.disabled || (!value && argument.required)) return
    const values = value ? { ...level.values, [argument.name]: value } : level.values

    const label = suggestion?.label ?? key ?? typed
    if (label) write({ start: level.queryStart, end: caret }, `${label} `)
    const end = label ? level.queryStart + label.length + 1 : caret
    const next = { ...level, values, match: { ...level.match, end } }
    const rest = all.slice(level.starts.length)
    if (rest.length === 0 || (!tab && rest.every(({ required }) => !required))) {
      return finish(next, level.item, end, event, tab)
    }
    levels.enter(
      { ...next, queryStart: end, starts: [...level.starts, end] },
      { query: '', reason: 'item-press', event },
    )
  }

  const finish = (level: TriggerLevel, item: TriggerItem, end: number, event?: Event, tab = false) => {
    const rule = options().triggers?.[level.rule]
    if (!rule) return
    const range = { start: level.match.start, end }
    const query = level.continued ? (levels.textFrom(level.queryStart) ?? '') : level.match.query
    const match = { ...level.match, end, query }
    const choice = createSelectDetails({
      item,
      match,
      arguments: level.values,
      event,
      write: content => write(range, content),
    })

    const results = [item.onSelect, options().onSelect].map(select => select?.(item.value, choice.details))
    const pending = results.find(isAwaited) ?? choice.pending()
    if (pending) setup.waiting(pending)
    let hasInserted = choice.hasInserted()
    let isTokenWaiting = false
    if (!choice.details.defaultPrevented) {
      const { tokens } = editor() ?? {}
      const content =
        rule.insert?.(item, { match, arguments: level.values }) ??
        defaultTriggerInsertion(item, level, rule, { tokens, toKey })
      const isToken = tokens === true && typeof content !== 'string' && 'label' in content
      hasInserted = write(range, content, isToken ? pending : undefined)
      isTokenWaiting = isToken && hasInserted
    }
    // Only a pending token shows that its action failed.
    if (!isTokenWaiting) pending?.then(undefined, reportError)

    const caret = levels.caret()
    if (item.after === 'continue' && caret !== undefined) {
      return levels.enter(continuedLevel(level.rule, rule, caret), { query: '', reason: 'item-press', event })
    }
    levels.end('item-press', event)
    // A choice that was called off must not send what is only half typed.
    if (item.after === 'submit' && !tab && hasInserted) editor()?.submit(event)
  }

  return { choose, accept, write, isWriting: () => isWriting }
}

/** Another item can be chosen right at the caret. */
const continuedLevel = (index: number, { char }: TriggerRule, caret: number): TriggerLevel => ({
  rule: index,
  match: { trigger: char, start: caret, end: caret, query: '' },
  queryStart: caret,
  starts: [],
  values: {},
  continued: true,
})
