import { bindShortcut } from '#kit/behaviours/bind-shortcut.ts'
import { registerShortcut } from '#kit/behaviours/shortcut-registry.ts'
import { onPartProps, type Part, type PartProps } from '#kit/core/parts/part.ts'
import type { CommandApi } from './command-api.ts'
import { everyItem } from './command-data.ts'
import type { CommandState } from './command-state.ts'

/** Lets the shortcuts of all data items work, also of those on pages that aren't open. */
export function bindDataShortcuts(root: HTMLElement, { api, store }: Part<PartProps, CommandApi, CommandState>) {
  let ends: readonly (() => void)[] = []
  const clear = () => ends.forEach(end => end())
  const update = () => {
    clear()
    ends = everyItem(store.get().items ?? []).flatMap(({ item: { value, shortcut, disabled } }) =>
      shortcut && !disabled
        ? registerShortcut(shortcut, event => api.internal.run(value, { reason: 'shortcut', event }), { layer: root })
        : [],
    )
  }
  update()
  const stop = store.subscribe((_live, _quiet, changed) => {
    if (changed.includes('items')) update()
  })
  return () => {
    stop()
    clear()
  }
}

type ItemPart = Part<{ readonly shortcut?: string; readonly data?: boolean }, CommandApi, CommandState>

/** Lets the shortcut of an item part work, unless its data has one. */
export const bindItemShortcut = (item: HTMLElement, part: ItemPart) =>
  bindShortcut(
    () => (part.props.data || part.api.internal.dataItem(part.key)?.item.shortcut ? undefined : part.props.shortcut),
    event => part.api.internal.run(part.key, { reason: 'shortcut', event }),
    { layer: item },
    listener => onPartProps(part, listener),
  )
