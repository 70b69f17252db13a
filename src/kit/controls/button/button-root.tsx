import type { ComponentProps, MouseEvent } from 'react'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { button } from './button.ts'
import type { ChangeSource } from '#kit/core/state/change-source.ts'

const { Root } = bindParts(button, { root: 'button' })

type Click = MouseEvent<HTMLButtonElement>
export type ButtonRootProps = Omit<ComponentProps<typeof Root>, 'action' | 'onClick'> & {
  /** The button is pending until a promise that this gives settles. */
  readonly onClick?: (event: Click, details: { readonly source: ChangeSource }) => unknown
}

/** The kit's button: a `button` element unless `render` says otherwise. */
export function ButtonRoot(props: ButtonRootProps) {
  const action = (event: Event, details: { readonly source: ChangeSource }) =>
    clicked?.nativeEvent === event ? props.onClick?.(clicked, details) : undefined
  // Called, not rendered: one component less for each of a page's many buttons.
  return Root({ ...props, onClick: noteClick, action })
}

/** The kit passes on the browser's event, the page wants React's: both handle the click one after the other. */
let clicked: Click | undefined
const noteClick = (event: Click) => {
  clicked = event
}
