import type { ChangeDetails } from '#kit/core/state/change.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { popupOptions, type PopupState, startPopupState } from '#kit/overlays/popup/popup-state.ts'
import type { MenuData } from './menu-data.ts'
import type { MenuApi } from './menu-internal.ts'
import type { MenubarController } from './menubar-controller.ts'

/** What a trigger is, if not a button. */
export type TriggerKind = 'link' | 'other'

export type MenuState = PopupState & {
  /** The menu opens from an item of another one. */
  nested: boolean
  /** The menu belongs to a menubar. */
  barred: boolean
  /** The key of the highlighted entry. */
  highlighted: string | null
  /** What the menu's own checkbox items and radio groups hold. */
  values: { readonly [name: string]: boolean | string }
  /** The id of the open submenu. */
  openChild: string | null
  /** Another one for each opening, since which the entries stay. Null once a press has left the menu open: they show its outcome. */
  opening: object | null
  apple: boolean
  /** Whether the trigger is its menubar's tab stop, if the bar says so. */
  barStop: boolean | null
  barDisabled: boolean
  /** Groups that have a label. */
  groupLabels: readonly string[]
  /** The keys of the triggers. */
  triggers: readonly string[]
  /** What the triggers are that aren't buttons. */
  triggerElements: { readonly [trigger: string]: TriggerKind | undefined }
  /** Data whose shortcuts work while the menu is closed. */
  shortcutItems: MenuData | undefined
  /** Items whose action is running. */
  pending: readonly string[]
  error: { readonly key: string; readonly reason: unknown } | null
  /** The content has a name of its own. */
  named: boolean
}

type ChoiceDetails<Name extends string> = ChangeDetails<{ readonly [name in Name]: string }>

export const menuOptions = {
  container: popupOptions.container,
  open: popupOptions.open,
  defaultOpen: popupOptions.defaultOpen,
  onOpenChange: popupOptions.onOpenChange,
  onOpenChangeComplete: popupOptions.onOpenChangeComplete,
  onPayloadChange: popupOptions.onPayloadChange,
  controller: popupOptions.controller,
  modal: popupOptions.modal,
  presentation: popupOptions.presentation,
  dismissible: popupOptions.dismissible,
  onDismissAttempt: popupOptions.onDismissAttempt,
  /** How long the pointer rests on an item until its submenu opens. */
  delay: popupOptions.delay,
  /** Told of the value of a chosen item, which is pending until a promise that this gives settles. */
  onAction: kind<(value: string, details: { readonly event?: Event }) => unknown>('action'),
  /** What screen readers say when an action takes long. */
  pendingAnnouncement: 'string',
  /** These two hear of every checkbox item and radio group, also in submenus. */
  onCheckedChange: kind<(checked: boolean, details: ChoiceDetails<'value'>) => void>('callback'),
  onValueChange: kind<(value: string, details: ChoiceDetails<'group'>) => void>('callback'),
  items: kind<MenuData>('value'),
  /** Whether the shortcuts of the data's items work; they do as left out. */
  itemShortcuts: 'boolean',
  /** Whether the arrow keys go round the ends; they do as left out. */
  loop: 'boolean',
  /** The menu from which this one opens. */
  parent: kind<MenuApi>('value'),
  menubar: kind<() => MenubarController>('value'),
} as const
type Options = OptionValues<typeof menuOptions>

export const startMenuState = (options: Options): MenuState => ({
  ...startPopupState(options),
  nested: !!options.parent,
  barred: !options.parent && !!options.menubar,
  highlighted: null,
  values: {},
  openChild: null,
  opening: {},
  apple: false,
  barStop: null,
  barDisabled: (!options.parent && options.menubar?.().disabled) || false,
  groupLabels: [],
  triggers: [],
  triggerElements: {},
  shortcutItems: undefined,
  pending: [],
  error: null,
  named: false,
})

export function syncMenuState({ open, items, itemShortcuts }: Options): Partial<MenuState> {
  const shortcutItems = itemShortcuts === false ? undefined : items
  if (open === undefined) return { shortcutItems }
  return open ? { shortcutItems, open } : { shortcutItems, open, highlighted: null }
}
