import type { Lenient } from '#kit/core/declaring/lenient.ts'
import type { PartProps } from '#kit/core/parts/part.ts'
import type { Orientation } from './roving-keys.ts'

/** What a group knows of an item: a part of its component, or what another component joins it with. */
export type RovingPart = { readonly key: string; readonly props: PartProps }
export type RovingItem<P extends RovingPart> = { readonly key: string; readonly el: HTMLElement; readonly part: P }
export type Stops<Key extends string> = { [key in Key]: string | null }

/** Read anew each time: what can change is given as a getter. */
export type RovingOptions<Key extends string, P extends RovingPart, S> = {
  /** The state key that holds the key of the tab stop. */
  readonly key: Key
  /** Whether the item that had the focus last stays the tab stop; on unless false. */
  readonly remember?: boolean
  readonly orientation?: Orientation
  readonly loop?: boolean
  /** A disabled item is no tab stop while there is another one. */
  disabled?(part: P): boolean
  focusable?(part: P): boolean
  /** The tab stop when nothing else decides, such as the checked radio button. */
  preferred?(part: P): boolean
  /** Whether the part may show itself as the tab stop while that isn't known yet. */
  readonly claims?: Lenient<[state: S, part: P], boolean>
  /** The component's own keys: gives the key of the item to go to. */
  readonly move?: (event: KeyboardEvent, around: Around<P>) => string | undefined
  onItemsChange?(): void
}
export type Around<P extends RovingPart> = {
  readonly from: RovingItem<P>
  readonly items: readonly RovingItem<P>[]
  readonly rtl: boolean
}
