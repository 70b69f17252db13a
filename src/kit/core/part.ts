import type { Store } from './store.ts'

/** What the functions that describe a part read, besides the state. */
export type AttrView<Props = object, Api = unknown> = {
  /** The id of the component's instance. */
  readonly id: string
  readonly key: string
  readonly props: Props
  /** Reading it wakes a sleeping instance. */
  readonly api: Api
}

/** What a part's handlers get beside the event. */
export type PartView<Props = object, Api = unknown, S extends object = object> = AttrView<Props, Api> & {
  readonly el: HTMLElement | undefined
  readonly store: Store<S>
}

/** One rendered piece of an instance: its root, a trigger, an item. */
export type Part<Props = object, Api = unknown, S extends object = object> = PartView<Props, Api, S> & {
  readonly slot: string
  /** Parts are listed by rank, in the order in which their elements were last attached. */
  readonly rank: number
}

/** Attributes of an element; nothing means "not set". `style` is CSS text. */
export type Attributes = { readonly [name: string]: string | null | undefined }
