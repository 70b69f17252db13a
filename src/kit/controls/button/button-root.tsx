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
  // The kit hands on the browser's event, the page wants React's, which comes just before.
  let clicked: Click | undefined
  const onClick = (event: Click) => {
    clicked = event
  }
  const action = (event: Event, details: { readonly source: ChangeSource }) =>
    clicked?.nativeEvent === event ? props.onClick?.(clicked, details) : undefined
  // Called, not rendered: that saves a component for each button, which the benchmark of 1,000 buttons pays for.
  return Root({ ...props, onClick, action })
}
