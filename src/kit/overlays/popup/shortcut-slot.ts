import { shortcutOfPart } from '#kit/behaviours/bind-shortcut.ts'
import { shortcutHint } from '#kit/behaviours/shortcut-hint.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { isApple } from '#kit/core/input/page.ts'
import { partsAround } from '#kit/core/parts/part-lookups.ts'
import { onPartProps, type Part } from '#kit/core/parts/part.ts'

type ShortcutState = { apple: boolean }
/** Finds the shortcut to show: by the state alone while the part is rendered, by its element once it has one. */
type FindShortcut<S> = (state: S, element?: HTMLElement, part?: Part) => string | undefined

const props = { id: 'id', shortcut: 'string' } as const

/** A text that shows a shortcut: its own, else the one that is found. Where the page puts something in, that stays. */
export const menuShortcutSlot = <S extends ShortcutState>(find: FindShortcut<S>) =>
  ({
    props,
    state: (state, view) => ({ text: shortcutHint(view.props.shortcut ?? find(state), state.apple) }),
    attrs: () => ({ 'aria-hidden': 'true', translate: 'no' }),
    asleep: (element, part) => {
      const { store } = part
      const noticeApple: Partial<ShortcutState> = { apple: isApple() }
      queueFlush(() => store.set(noticeApple as Partial<S>))
      if (element.hasChildNodes()) return undefined
      let isBound = true
      const write = () => {
        if (!isBound) return
        const state = store.get()
        const text = shortcutHint(part.props.shortcut ?? find(state, element, part), state.apple)
        if (element.textContent !== text) element.textContent = text
      }
      // The trigger around the text takes its shortcut after it.
      const writeSoon = () => queueFlush(write)
      writeSoon()
      const ends = [store.subscribe(writeSoon), onPartProps(part, writeSoon)]
      return () => {
        isBound = false
        ends.forEach(end => end())
        element.textContent = ''
      }
    },
  }) satisfies SlotSpec<S, unknown, typeof props>

/** The shortcut of the trigger that the text lies in or beside. */
export const triggerShortcut = (_: object, element?: HTMLElement, part?: Part): string | undefined =>
  element && part && shortcutOfPart({ parts: () => partsAround(part) }, 'trigger', element, { beside: true })
