import type { WindowName } from './windows.ts'

/** Functions are asked again at every `menu.refresh`. */
export type Changing<Value, Context> = Value | ((context: Context) => Value)

type Separator = { readonly separator: true }

export type Action<Context> = {
  readonly separator?: false
  readonly label: Changing<string, Context>
  /** Nothing shows no shortcut. */
  readonly accelerator?: Changing<string | undefined, Context>
  /** False shows the shortcut and leaves the key press to the page. */
  readonly registerAccelerator?: boolean
  readonly enabled?: Changing<boolean, Context>
  readonly visible?: Changing<boolean, Context>
  /** Makes the item a check box. */
  readonly checked?: Changing<boolean, Context>
  /** A click opens this window. */
  readonly window?: WindowName
  /** A click runs this when there is no `window`. */
  readonly run?: (context: Context) => void | Promise<void>
}

export type Item<Context> = Separator | Action<Context>

/** `menu` is `App`, `View`, `Edit` for its Undo and Redo, or the label of a menu of its own. */
export type MenuItem<Context> = Item<Context> & { readonly menu: string }

export type MenuDefinition<Context> = { readonly items: readonly MenuItem<Context>[] }

export type TrayDefinition<Context> = {
  /** The path of the icon's file. */
  readonly icon: string
  readonly tooltip: Changing<string, Context>
  /** Stands next to the icon on macOS. */
  readonly title?: Changing<string, Context>
  /** A click on the icon opens this window, except on macOS, where it opens the menu. */
  readonly window?: WindowName
  readonly items: readonly Item<Context>[]
}

export const defineMenu = <Context>(definition: MenuDefinition<Context>): MenuDefinition<Context> => definition
export const defineTray = <Context>(definition: TrayDefinition<Context>): TrayDefinition<Context> => definition
