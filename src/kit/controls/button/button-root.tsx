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
  const action = (event: Event, details: { readonly source: ChangeSource }) => {
    const click = clicks.get(event)
    return click && props.onClick?.(click, details)
  }
  // Called, not rendered: that saves a component for each button, which the benchmark of 1,000 buttons pays for.
  return Root({ ...props, onClick: noteClick, action })
}

/** React's events by those of the browser: the kit hands on the latter, and the page wants the former. */
const clicks = new WeakMap<Event, Click>()
/** The same for all buttons, so that one whose properties stay isn't drawn again. */
const noteClick = (click: Click) => void clicks.set(click.nativeEvent, click)
