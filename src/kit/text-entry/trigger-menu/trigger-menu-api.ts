import { announcePending } from '#kit/core/state/announce-pending.ts'
import { type ChangeCause, type ChangeReason, eventSource } from '#kit/core/state/change-source.ts'
import { changeDetails } from '#kit/core/state/change.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { onStart } from '#kit/core/declaring/lifecycle.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import { markNotAwaited } from '#kit/core/state/run-action.ts'
import type { OpenResult } from '#kit/overlays/popup/open-requests.ts'
import { caretAt } from '../editor-adapter.ts'
import type { TokenContent } from '../token-input/token-value.ts'
import { caretAnchor } from './caret-anchor.ts'
import { createEditorLink } from './editor-link.ts'
import { createTriggerChooser } from './trigger-chooser.ts'
import { argumentHint } from './trigger-insertion.ts'
import { createTriggerKeys } from './trigger-keys.ts'
import { createTriggerLevels, type LevelCause, type TriggerLevel } from './trigger-levels.ts'
import { createTriggerList } from './trigger-list.ts'
import { createTriggerLoading } from './trigger-loading.ts'
import { loadingStatus, type TriggerMenuContext } from './trigger-menu-state.ts'
import { createTriggerPopup } from './trigger-popup.ts'
import type { TriggerData, TriggerMatch, TriggerRule } from './trigger-rule.ts'
import { createStatusSpeaker, triggerMenuStatusText } from './trigger-status.ts'

type OpenRequest = ChangeCause & { readonly trigger?: string; readonly signal?: AbortSignal }

const NO_RULES: readonly TriggerRule[] = []
const NO_ITEMS: TriggerData = []

export function createTriggerMenuApi(context: TriggerMenuContext) {
  const { id, store } = context
  const rules = () => context.options().triggers ?? NO_RULES
  /** The level that is shown now. */
  let shown: TriggerLevel | undefined
  const link = createEditorLink(store, {
    onChange: event => levels.onEditorChange(event),
    onKeyDown: event => onKeyDown(event),
    attributes: () => ({ 'aria-autocomplete': 'list', 'aria-haspopup': 'listbox', ...fieldAttrs() }),
  })
  const editor = link.current
  onStart(link.start)

  const argumentOf = ({ item, starts }: TriggerLevel) => item?.arguments?.[starts.length - 1]
  const source = () => {
    const level = levels.current() ?? shown
    if (!level) return undefined
    return level.item ? (argumentOf(level)?.items ?? NO_ITEMS) : rules()[level.rule]?.items
  }
  const show = (level: TriggerLevel, { query, reason, openReason = reason, event }: LevelCause) => {
    const isNew =
      shown?.rule !== level.rule ||
      shown.item !== level.item ||
      shown.starts.length !== level.starts.length ||
      shown.queryStart !== level.queryStart
    shown = level
    const { trigger } = level.match
    const argument = argumentOf(level)?.name ?? null
    const isQueryNew = query !== store.get().query
    list.releaseFilter()
    store.set({ trigger, argument, hint: argumentHint(level, query), navigated: false, query })
    if (isQueryNew) {
      const details = changeDetails({ reason, event }, eventSource(reason, event))
      context.options().onQueryChange?.(query, Object.assign(details, { trigger, argument }))
    }
    loading.ask(source(), query, isNew)
    popup.update(openReason, event)
  }
  /** Data may come, or change, while the menu waits for a choice. */
  const refresh = () => {
    const data = source()
    if (!levels.current() || !data || typeof data === 'function') return
    const { items, open } = store.get()
    store.set({ items: data })
    if (!open && store.get().items !== items) popup.update('input-change')
  }
  context.onOptions(() => levels.current() && queueFlush(refresh))
  const close = (reason: ChangeReason, event?: Event) => {
    list.holdFilter()
    shown = undefined
    loading.cancel()
    popup.control.hide({ reason, event })
    store.set({ trigger: null, argument: null, hint: '', navigated: false, loading: 'idle', query: '' })
    speaker.speak()
  }

  const levels = createTriggerLevels({ editor, rules, isWriting: () => chooser.isWriting(), apply: show, close })
  const speaker = createStatusSpeaker(() => {
    const { open, argument, hint } = store.get()
    const isActive = levels.current() !== undefined
    const count = list.listbox.entries().length
    return triggerMenuStatusText({ isActive, isOpen: open, isLoading: popup.isLoading(), argument, hint, count })
  })
  const popup = createTriggerPopup(context, { editor, levels: () => levels, list: () => list, speaker })
  const loading = createTriggerLoading(store, () => levels.current() && popup.update('input-change'))
  const list = createTriggerList(context, {
    source,
    rules,
    level: levels.current,
    popupElement: () => popup.controller.element,
  })
  const { listbox } = list
  const chooser = createTriggerChooser({
    levels,
    editor,
    options: () => context.options(),
    items: () => store.get().items,
    find: listbox.find,
    highlighted: () => (store.get().open ? store.get().highlighted : null),
    itemProps: key => context.props('item', key),
    toKey: keyOfValue,
    waiting: pending => {
      const count = (step: number) => store.set({ pending: store.get().pending + step })
      const end = () => count(-1)
      count(1)
      pending.then(end, end)
    },
  })
  const onKeyDown = createTriggerKeys(context, { levels, chooser, list, popup: popup.controller })
  announcePending(context, () => store.get().pending > 0)
  context.onDestroy(() => {
    loading.cancel()
    speaker.stop()
  })

  /** What tells assistive technology in the editor about the suggestions. */
  const fieldAttrs = (): Attributes => {
    const { open, listed, highlighted, navigated } = store.get()
    const item = open && navigated && highlighted !== null ? listbox.element(highlighted) : undefined
    return {
      'aria-expanded': editor()?.element instanceof HTMLInputElement ? String(open) : null,
      'aria-controls': open ? `${id}-${listed ? 'list' : 'content'}` : null,
      'aria-activedescendant': item?.isConnected ? item.id : null,
    }
  }
  const match = (): TriggerMatch | undefined => {
    const level = levels.current()
    return level && { ...level.match, end: levels.caret() ?? level.match.end, query: store.get().query }
  }
  const setOpen = (open: boolean, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    const before = store.get().open
    if (!open) levels.end(reason, event)
    else if (levels.current()) popup.update(reason, event)
    else levels.reopen(reason, event)
    return before !== open && store.get().open === open
  }
  const open = ({ trigger = rules()[0]?.char, reason = 'imperative', event, signal }: OpenRequest = {}): OpenResult => {
    const target = editor()
    if (target && trigger && !signal?.aborted) {
      if (levels.caret() === undefined) target.element?.focus()
      const caret = levels.caret()
      const isTyped = target.textBefore(trigger.length)?.text === trigger
      if (caret !== undefined && !isTyped) chooser.write(caretAt(caret), trigger)
      levels.reopen(reason, event)
      if (store.get().open) return popup.control.show({ reason, event, signal })
    }
    return markNotAwaited(Promise.resolve({ reason, source: eventSource(reason, event) }))
  }

  return {
    id,
    isOpen: () => store.get().open,
    setOpen,
    /** Opens the suggestions for a trigger, which is typed at the caret unless it is there. */
    open,
    close: (cause?: ChangeCause): boolean => setOpen(false, cause),
    getQuery: () => store.get().query,
    getMatch: match,
    /** Writes over the trigger and what was typed after it. */
    insert: (content: TokenContent) => {
      const caret = levels.caret()
      if (caret === undefined) return
      chooser.write({ start: levels.current()?.match.start ?? caret, end: caret }, content)
      levels.end('item-press')
    },
    focus: () => editor()?.element?.focus(),
    internal: {
      listbox,
      popup: popup.controller,
      editor,
      choose: chooser.choose,
      onKeyDown,
      fieldAttrs,
      filterQuery: list.filterQuery,
      isEmpty: popup.isEmpty,
      isItemDisabled: (key: string, disabled = false) =>
        disabled || (store.get().items !== undefined && listbox.isItemDisabled(key)),
      loadingStatus: () => loadingStatus(context.options(), store.get()),
      itemCount: () => listbox.entries().length,
      holdEmpty: popup.holdEmpty,
      bindContent: popup.bindContent,
      bindStatus: speaker.bind,
      caretAnchor: caretAnchor(editor, levels.caret),
      setOwnEditor: link.setOwn,
      hover: (key: string, event: PointerEvent) => {
        const { open: isOpen, highlighted } = store.get()
        if (isOpen && highlighted !== key && event.pointerType !== 'touch') listbox.highlight(key, { event })
      },
    },
  }
}

export type TriggerMenuApi = ReturnType<typeof createTriggerMenuApi>
