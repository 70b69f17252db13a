import type { ReactNode } from 'react'

type EmptyState = { readonly empty: boolean }

/** What the page puts into an empty part shows only while nothing is listed, unless it decides that itself. */
export const whileEmpty = <State extends EmptyState>(children: ReactNode | ((state: State) => ReactNode)) =>
  typeof children === 'function' ? children : ({ empty }: State) => empty && children
