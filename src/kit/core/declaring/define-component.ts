import { type Blueprint, ComponentInstance } from './component-instance.ts'
import type {
  ComponentDeclaration,
  KnownNames,
  OptionKinds,
  PublicOptions,
  SlotProps,
  SlotPropSpec,
  SlotPropSpecs,
  SlotSpecs,
} from './declaration.ts'
import { declareSlots } from './declared-slots.ts'

/** Makes instances of one declared component. */
export type ComponentFactory<
  O extends OptionKinds = OptionKinds,
  S extends object = object,
  Api extends object = object,
  Slots extends SlotSpecs = SlotSpecs,
> = {
  (options: PublicOptions<O, S> & { readonly id: string }): ComponentInstance<S, Api>
  readonly options: O
  readonly slots: Slots
}
/** Any component's factory, for functions that work on all of them. */
export type AnyFactory = {
  (options: never): ComponentInstance
  readonly options: OptionKinds
  readonly slots: SlotSpecs
}

export type StateOf<F extends AnyFactory> = ReturnType<ReturnType<F>['get']>
export type ApiOf<F extends AnyFactory> = ReturnType<F>['api']
export type OptionsOf<F extends AnyFactory> =
  F extends ComponentFactory<infer O, infer S, infer _Api, infer _Slots> ? PublicOptions<O, S> : never
/** What the page's render functions get of a part. */
export type PartStateOf<F extends AnyFactory, Slot> = Slot extends keyof F['slots']
  ? F['slots'][Slot] extends { state?(...args: never[]): infer PartState }
    ? PartState
    : object
  : object
/** The properties that a part takes for itself. */
export type SlotPropsOf<F extends AnyFactory, Slot> = Slot extends keyof F['slots']
  ? F['slots'][Slot] extends { readonly props?: infer P extends SlotPropSpecs }
    ? SlotProps<P>
    : object
  : object

export function defineComponent<
  O extends OptionKinds,
  S extends object,
  Api extends object,
  Slots extends SlotSpecs,
  Key extends string,
  Action extends string,
>(
  declaration: ComponentDeclaration<O, S, Api, Slots> & KnownNames<S, Api, Key, Action>,
): ComponentFactory<O, S, Api, Slots> {
  const slots = declaration.slots(spec => spec)
  const declared = declareSlots(declaration.name, slots)
  const blueprint: Blueprint<S, Api> = {
    declaration,
    slots: declared,
    live: declaration.live && new Set(declaration.live),
    isKeyed: [...declared.values()].some(({ spec }) => Object.values(spec.props ?? {}).some(isKeyKind)),
  }
  const make = (options: PublicOptions<O, S> & { readonly id: string }) => new ComponentInstance(blueprint, options)
  Object.defineProperty(make, 'name', { value: declaration.name })
  return Object.assign(make, { options: declaration.options ?? ({} as O), slots })
}

const isKeyKind = (spec: SlotPropSpec) => (typeof spec === 'object' ? spec.kind : spec) === 'key'
