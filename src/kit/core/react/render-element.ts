import {
  cloneElement,
  type CSSProperties,
  type ElementType,
  isValidElement,
  type ReactElement,
  type ReactNode,
} from 'react'
// Unlike `createElement` it takes the properties as they are, without a copy.
import { jsx } from 'react/jsx-runtime'
import { type AnyProps, mergeProps } from './merge-props.ts'

/** What a page may give as a function of the part state, and the element that it gives in place of the part's own. */
export type StatefulProps<State = object> = {
  readonly className?: string | ((state: State) => string | undefined)
  readonly style?: CSSProperties | ((state: State) => CSSProperties | undefined)
  readonly children?: ReactNode | ((state: State) => ReactNode)
  readonly render?: ReactElement | ((props: AnyProps, state: State) => ReactNode)
}

/** A class name that is a function, but the same for each state: its text can be had without one. */
export type FixedClassName = (() => string) & { readonly text: string }

export const plainClassName = <ClassName>(className: ClassName | FixedClassName): ClassName | string =>
  typeof className === 'function' && 'text' in className ? className.text : className

/** Whether some of the properties need the part state. */
export const needsState = ({ className, style, children, render }: AnyProps) =>
  typeof plainClassName(className) === 'function' ||
  typeof style === 'function' ||
  typeof children === 'function' ||
  typeof render === 'function'

export function renderElement(tag: ElementType, props: AnyProps, render: unknown, state: object): ReactNode {
  const own = typeof props.className === 'function' || needsState(props) ? withState(props, state) : props
  if (typeof render === 'function') return render(own, state) as ReactNode
  return isValidElement<AnyProps>(render) ? cloneElement(render, mergeProps(own, render.props)) : jsx(tag, own)
}

function withState(props: AnyProps, state: object): AnyProps {
  const resolve = (value: unknown): unknown => (typeof value === 'function' ? value(state) : value)
  const { className, style, children } = props
  return { ...props, className: resolve(className), style: resolve(style), children: resolve(children) }
}
