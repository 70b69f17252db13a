import { emptyListing, type Listing } from '#kit/behaviours/list-listing.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { type ComponentContext, kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { popupOptions, type PopupState, startPopupState } from '#kit/overlays/popup/popup-state.ts'
import type { EditorAdapter } from '../editor-adapter.ts'
import type { SelectTrigger, TriggerData, TriggerRule } from './trigger-rule.ts'

export type TriggerQueryDetails = ChangeDetails<{
  readonly trigger: string
  /** The argument that is being typed. */
  readonly argument: string | null
}>

const { container, open, onOpenChange, onOpenChangeComplete, controller, dismissible, onDismissAttempt } = popupOptions

export const triggerMenuOptions = {
  container,
  triggers: kind<readonly TriggerRule[]>('value'),
  /** The text control that the menu belongs to, if it has no field of its own. */
  editor: kind<EditorAdapter>('value'),
  open,
  onOpenChange,
  onOpenChangeComplete,
  onQueryChange: kind<(query: string, details: TriggerQueryDetails) => void>('callback'),
  onSelect: kind<SelectTrigger>('action'),
  /** Spoken when what `onSelect` began takes long. */
  pendingAnnouncement: 'string',
  /** How the page's own loading stands, in place of the menu's. */
  status: kind<LoadingStatus>('string'),
  /** Whether the first suggestion is highlighted by itself. */
  autoHighlight: 'boolean',
  loop: 'boolean',
  /** Opens a dismissed menu again; the empty text turns it off. */
  shortcut: 'string',
  controller,
  dismissible,
  onDismissAttempt,
} as const
export type TriggerMenuOptions = OptionValues<typeof triggerMenuOptions>
export type TriggerMenuContext = ComponentContext<typeof triggerMenuOptions, TriggerMenuState>

export type LoadingStatus = 'idle' | 'loading' | 'error'

/** In `trigger` stands the text of the current one. */
export type TriggerMenuState = PopupState & {
  editor: EditorAdapter | undefined
  /** What the editor is, where the menu has a field of its own. */
  field: 'multiline' | 'input'
  query: string
  /** The argument that is being typed, and what else is asked for. */
  argument: string | null
  hint: string
  items: TriggerData | undefined
  loading: LoadingStatus
  highlighted: string | null
  /** The person moved the highlight with keys. */
  navigated: boolean
  /** A list part stands in the content. */
  listed: boolean
  hasEmpty: boolean
  /** The content had time to render its items. */
  settled: boolean
  /** Rises when item parts came or went. */
  mounts: number
  groupLabels: readonly string[]
  listing: Listing
  /** How many choices aren't finished yet. */
  pending: number
}

export const startTriggerMenu = (options: TriggerMenuOptions): TriggerMenuState => ({
  ...startPopupState(options),
  editor: options.editor,
  field: 'multiline',
  query: '',
  argument: null,
  hint: '',
  items: undefined,
  loading: 'idle',
  highlighted: null,
  navigated: false,
  listed: false,
  hasEmpty: false,
  settled: false,
  mounts: 0,
  groupLabels: [],
  listing: emptyListing,
  pending: 0,
})

export const syncTriggerMenu = ({ editor, open: isOpen }: TriggerMenuOptions): Partial<TriggerMenuState> => ({
  editor,
  ...(isOpen !== undefined && { open: isOpen }),
})

/** How the loading of the suggestions stands: as the page says, else as the menu knows. */
export const loadingStatus = ({ status }: TriggerMenuOptions, { loading }: TriggerMenuState): LoadingStatus =>
  status ?? loading
