import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { viewportSlot } from '#kit/overlays/popup/content-slots.ts'
import { contentSlot } from './content-slot.ts'
import { groupLabelSlot, groupSlot, itemSlot, separatorSlot, shortcutSlot } from './item-slots.ts'
import { createMenuApi } from './menu-internal.ts'
import { menuOptions, startMenuState, syncMenuState } from './menu-state.ts'
import { triggerSlot } from './trigger-slot.ts'

/** Actions and choices behind a button, in an area's context menu, or behind an item of another menu. */
export const menu = defineComponent({
  name: 'menu',
  options: menuOptions,
  state: startMenuState,
  sync: syncMenuState,
  live: ['highlighted', 'shortcutItems'],
  asleep: ({ open, defaultOpen, controller, parent, menubar }) =>
    open === undefined && !defaultOpen && !controller && !parent && !menubar,
  api: createMenuApi,
  slots: define => ({
    trigger: triggerSlot,
    content: contentSlot,
    viewport: define({ ...viewportSlot, present: state => state.presentation === 'sheet' && !state.nested }),
    item: itemSlot,
    group: groupSlot,
    'group-label': groupLabelSlot,
    separator: separatorSlot,
    shortcut: shortcutSlot,
  }),
  agent: { actions: ['setOpen'] },
})
