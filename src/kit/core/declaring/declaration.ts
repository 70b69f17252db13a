import type { ChangeDetails, CommitDetails } from '../state/change.ts'
import type { ChangeSource } from '../state/change-source.ts'
import type { DirectAttributes, LiveAttributes } from '../parts/live-attributes.ts'
import type { Lenient } from './lenient.ts'
import type { Attributes, AttrView, Part, PartProps, PartView } from '../parts/part.ts'
import type { PartSelects } from '../state/selections.ts'
import type { Store } from '../state/store.ts'

export type KindName = 'boolean' | 'string' | 'number' | 'value' | 'list' | 'callback' | 'action'
/** Reads an attribute's text (or nothing) as the option's value. */
export type OptionParser<T = unknown> = (text: string | null | undefined) => T

declare const valueType: unique symbol
/** A kind that knows the type of its values; `kind` makes one. */
export type TypedKind<T = unknown> = KindName & { readonly [valueType]: T }
export type OptionKind = KindName | TypedKind | OptionParser
export type OptionKinds = { readonly [option: string]: OptionKind }

/** `kind<Item[]>('list')`: the kind, with the type that its values have. */
export const kind = <T>(name: KindName) => name as TypedKind<T>

export type OptionValue<K> =
  K extends TypedKind<infer T>
    ? T
    : K extends OptionParser<infer T>
      ? Exclude<T, undefined>
      : K extends 'boolean'
        ? boolean
        : K extends 'string' | 'id'
          ? string
          : K extends 'number'
            ? number
            : K extends 'list'
              ? readonly unknown[]
              : K extends 'callback' | 'action'
                ? (...args: never[]) => unknown
                : unknown

/** The options as the declaration's own functions get them. */
export type OptionValues<O extends OptionKinds> = { readonly [K in keyof O]?: OptionValue<O[K]> }

/** The type of `onOpenChange` and `onValueCommit` follows from the state key that they report. */
type CallbackOf<Name, S> = {
  [K in keyof S & string]: Name extends `on${Capitalize<K>}Change`
    ? (value: S[K], details: ChangeDetails) => void
    : Name extends `on${Capitalize<K>}Commit`
      ? (value: S[K], details: CommitDetails) => void
      : never
}[keyof S & string]

/** The options as a page gives them. */
export type PublicOptions<O extends OptionKinds, S extends object> = {
  readonly [K in keyof O]?: 'callback' extends O[K]
    ? [CallbackOf<K, S>] extends [never]
      ? OptionValue<O[K]>
      : CallbackOf<K, S>
    : OptionValue<O[K]>
}

export type SlotPropKind = OptionKind | 'id' | 'key'
export type SlotPropSpec =
  | SlotPropKind
  | {
      readonly kind: SlotPropKind
      /** The enclosing slot whose property is taken, as "slot" or "slot.property". */
      readonly from?: string
      /** The part fails outside such a slot. */
      readonly required?: boolean
    }
export type SlotPropSpecs = { readonly [property: string]: SlotPropSpec }
export type SlotProps<P extends SlotPropSpecs> = {
  readonly [K in keyof P]?: OptionValue<P[K] extends { readonly kind: infer Kind } ? Kind : P[K]>
}

export type SlotHandlers<View> = {
  readonly [Type in keyof HTMLElementEventMap]?: Lenient<[event: HTMLElementEventMap[Type], view: View], void>
}

/** Any name, where the state isn't known. */
type KeyOf<S> = [keyof S] extends [never] ? string : keyof S & string

/** One part of a component: what its element carries and does, as functions of the state. */
export type SlotSpec<
  S extends object = object,
  Api = unknown,
  P extends SlotPropSpecs = SlotPropSpecs,
  PartState extends object = object,
> = {
  /**
   * The properties that the part takes from what the page passes; the rest go to the element. A slot that a component
   * shows more than once needs one of the kind "id" or "key": without it all of them are one part.
   */
  readonly props?: P
  /** Whether the part is rendered now; always when left out. */
  present?(state: S, view: AttrView<SlotProps<P>, Api>): boolean
  /** The part state that the page's render functions get. */
  state?(state: S, view: AttrView<SlotProps<P>, Api>): PartState
  /** Wins over a role that `attrs` gives. */
  readonly role?: string | Lenient<[state: S, view: AttrView<SlotProps<P>, Api>], string | null | undefined>
  attrs?(state: S, view: AttrView<SlotProps<P>, Api>): Attributes
  readonly selects?: PartSelects<KeyOf<S>>
  readonly live?: LiveAttributes<S, SlotProps<NoInfer<P>>, Api>
  readonly direct?: DirectAttributes
  readonly on?: SlotHandlers<PartView<SlotProps<P>, Api, S>>
  /** The part's activation: its click, unless `on` has one. */
  press?(view: PartView<SlotProps<P>, Api, S>, event: Event): void
  /** Sets the element up; waits while the instance sleeps. */
  bind?(element: HTMLElement, part: Part<SlotProps<P>, Api, S>): (() => void) | void
  /** Sets the element up even while the instance sleeps; runs before `bind`. */
  asleep?(element: HTMLElement, part: Part<SlotProps<P>, Api, S>): (() => void) | void

  // These describe the part to whoever reads the declaration; the kit doesn't act on them.
  readonly focus?: FocusKind | Lenient<[state: S], FocusKind>
  readonly keys?: readonly string[] | Lenient<[state: S], readonly string[]> | { readonly none: string }
  readonly roles?: readonly string[]
  connect?(element: HTMLElement): () => void
}
export type FocusKind = 'tab-stop' | 'native' | 'roving' | 'active-descendant' | 'virtual'
export type SlotSpecs = { readonly [slot: string]: SlotSpec }

/** Types a slot by the component that it belongs to. */
export type DefineSlot<S extends object, Api> = <
  const P extends SlotPropSpecs = Record<never, never>,
  PartState extends object = object,
>(
  spec: SlotSpec<S, Api, P, PartState>,
) => SlotSpec<S, Api, NoInfer<P>, PartState>

/** What agents are told about a component. */
export type AgentBlock<S extends object = object, Api = unknown> = {
  /** The api's functions that agents may call. */
  readonly actions?: readonly string[]
  /** The value must be one of the listed items. */
  readonly closed?: boolean
  /** Opening or choosing shows further content. */
  readonly reveals?: boolean
  /** Whether agents see the component now. */
  shown?(state: S): boolean
  /** The items that agents see in place of the state's. */
  items?(api: Api): unknown
  readonly secret?: boolean
}

/** What a declaration's `api` is made from. */
export type ComponentContext<O extends OptionKinds = OptionKinds, S extends object = object> = {
  readonly id: string
  readonly label: string
  readonly store: Store<S>
  options(): OptionValues<O>
  /** Told on every options change, before the derived state is written; may say who caused it. */
  onOptions(listener: OptionsListener<O, S>): void
  onDestroy(callback: () => void): void
  /** All parts, in the order in which their elements were last attached. */
  parts(): readonly Part[]
  /** The element of a keyed part, or of the slot's first part, that is in the document. */
  element(slot: string, key?: string): HTMLElement | undefined
  /** The properties of a part; while another part renders, those of the parts around it. */
  props(slot: string, key?: string): PartProps
}
export type OptionsListener<O extends OptionKinds = OptionKinds, S extends object = object> = Lenient<
  [options: OptionValues<O>, derived: Partial<S> | undefined],
  ChangeSource | void
>

/** A component, as plain data. Write the fields in this order: each is typed by those before it. */
export type ComponentDeclaration<
  O extends OptionKinds = OptionKinds,
  S extends object = object,
  Api extends object = object,
  Slots extends SlotSpecs = SlotSpecs,
> = {
  /** Lowercase words joined by hyphens; the parts carry it in `data-slot`. */
  readonly name: string
  readonly label?: string
  readonly options?: O
  state(options: OptionValues<O> & { readonly id: string }): S
  /** The state that follows the options. */
  sync?(options: OptionValues<O>): Partial<NoInfer<S>> | undefined
  /** State keys that parts show without rendering. */
  readonly live?: readonly string[]
  /** Whether the instance starts without an api. */
  asleep?(options: OptionValues<O>): boolean
  api(context: ComponentContext<O, NoInfer<S>>): Api
  slots(define: DefineSlot<NoInfer<S>, NoInfer<Api>>): Slots
  readonly agent?: AgentBlock<NoInfer<S>, NoInfer<Api>>
  /** State keys that agents take as the component's value. */
  readonly controlled?: readonly string[]
  /** State keys that also report the end of an interaction. */
  readonly commits?: readonly string[]
}

/** Refuses keys that the state or the api doesn't have, without getting in the way of their inference. */
export type KnownNames<S, Api, Key extends string, Action extends string> = {
  readonly live?: readonly (Key & keyof S)[]
  readonly controlled?: readonly (Key & keyof S)[]
  readonly commits?: readonly (Key & keyof S)[]
  readonly agent?: { readonly actions?: readonly (Action & keyof Api)[] }
}

/** What instances need of their declaration, once its slots are known. */
export type DeclaredBehavior<S extends object = object, Api extends object = object> = Omit<
  ComponentDeclaration<OptionKinds, S, Api>,
  'slots'
>
