import type {
  ComponentDeclaration,
  KnownNames,
  OptionKinds,
  PublicOptions,
  SlotProps,
  SlotPropSpecs,
  SlotSpec,
  SlotSpecs,
} from './declaration.ts'
import type { Part } from './part.ts'
import type { StoreListener } from './store.ts'

/** Slots that a component takes on only when one of them is first used. */
export type ComponentExtension<Api = unknown> = {
  readonly slots: SlotSpecs
  extend?(api: Api): void
}

export type ComponentInstance<S extends object = object, Api extends object = object> = {
  readonly name: string
  readonly id: string
  get(): S
  subscribe(listener: StoreListener): () => void
  /** Reading it wakes a sleeping instance. */
  readonly api: Api
  /** Finds or makes a part; `peek` leaves an existing one untouched. */
  part(slot: string, props?: object, peek?: boolean): Part
  use(extension: ComponentExtension<Api>): void
  /** The state that these options would give, or nothing when they change none. */
  preview(options: object): S | undefined
  /** Whether some keys are derived from others. */
  readonly derives: boolean
  /** Runs the function as if the state were this one, with the given parts around. */
  view<T>(state: S, fn: () => T, around?: PartsAround): T
  setOptions(options: object): void
  startState(options: object): S
  /** Keeps showing what the options give, without a write for each change of theirs. */
  follow(getOptions: () => object): () => Partial<S> | undefined
  destroy(): void
}
/** The properties of the parts that enclose another one, by slot. */
export type PartsAround = { readonly [slot: string]: Readonly<Record<string, unknown>> }

/** Makes instances of one declared component. */
export type ComponentFactory<
  O extends OptionKinds = OptionKinds,
  S extends object = object,
  Api extends object = object,
  Slots extends object = SlotSpecs,
> = {
  (options: PublicOptions<O, S> & { readonly id: string }): ComponentInstance<S, Api>
  readonly options: O
  readonly slots: Slots
}

/** Any component's factory, for functions that work on all of them. */
export type AnyFactory = { readonly slots: object; readonly options: OptionKinds; (options: never): ComponentInstance }
export type StateOf<F extends AnyFactory> = ReturnType<ReturnType<F>['get']>
export type ApiOf<F extends AnyFactory> = ReturnType<F>['api']
export type OptionsOf<F extends AnyFactory> =
  F extends ComponentFactory<infer O, infer S, infer _A, infer _L> ? PublicOptions<O, S> : never
export type PartStateOf<F extends AnyFactory, Slot> = Slot extends keyof F['slots']
  ? F['slots'][Slot] extends SlotSpec<infer _S, infer _A, infer _P, infer PartState>
    ? PartState
    : object
  : object
export type SlotPropsOf<F extends AnyFactory, Slot> = Slot extends keyof F['slots']
  ? F['slots'][Slot] extends { readonly props?: infer P extends SlotPropSpecs }
    ? SlotProps<P>
    : object
  : object

export declare function defineComponent<
  O extends OptionKinds,
  S extends object,
  Api extends object,
  Slots extends object,
  Key extends string,
  Action extends string,
>(
  declaration: ComponentDeclaration<O, S, Api, Slots> & KnownNames<S, Api, Key, Action>,
): ComponentFactory<O, S, Api, Slots>
