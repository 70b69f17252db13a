import { shortcutOfPart } from '#kit/behaviours/bind-shortcut.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { partsAround } from '#kit/core/parts/part-lookups.ts'
import { menuShortcutSlot } from '#kit/overlays/popup/shortcut-slot.ts'
import { groupLabelSlot, groupSlot, separatorSlot } from '../list-parts/group-slots.ts'
import { itemIconSlot } from '../list-parts/item-icon-slot.ts'
import { itemTextSlot } from '../list-parts/item-text-slot.ts'
import { emptySlot, statusSlot } from '../list-parts/status-slots.ts'
import { createCommandApi } from './command-api.ts'
import { inputSlot, itemSlot, listSlot, pageSlot, rootSlot } from './command-slots.ts'
import { commandOptions, type CommandState, startCommand, syncCommand } from './command-state.ts'

/** A list of things to do, searched and used from one text field that always keeps the focus. */
export const command = defineComponent({
  name: 'command',
  options: commandOptions,
  state: startCommand,
  sync: syncCommand,
  live: ['value', 'highlighted'],
  api: createCommandApi,
  slots: define => ({
    root: rootSlot,
    input: inputSlot,
    list: listSlot,
    item: itemSlot,
    'item-text': define(itemTextSlot),
    'item-icon': define(itemIconSlot()),
    group: define(groupSlot),
    'group-label': define(groupLabelSlot),
    separator: define(separatorSlot),
    empty: define(emptySlot),
    status: define(statusSlot),
    page: pageSlot,
    shortcut: define(
      menuShortcutSlot<CommandState>(
        (_, element, part) => element && part && shortcutOfPart({ parts: () => partsAround(part) }, 'item', element),
      ),
    ),
  }),
  agent: { actions: ['run', 'setValue', 'setQuery', 'setPages'] },
  controlled: ['value', 'query', 'pages'],
})
