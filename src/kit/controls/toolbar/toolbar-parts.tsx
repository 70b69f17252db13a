import type { ComponentProps, ReactNode } from 'react'
import { requireHandle as useRequiredHandle } from '#kit/core/parts/part-scope.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { ToolbarScope } from '../toggle/roving-scope.ts'
import { toolbar } from './toolbar.ts'

const parts = bindParts(toolbar, { root: 'div', button: 'button', link: 'a', input: 'input', separator: 'div' })

/** Its buttons, links, inputs and toggles are one tab stop. */
export function ToolbarRoot({ children, ...props }: ComponentProps<typeof parts.Root>) {
  return (
    <parts.Root {...props}>
      {typeof children === 'function' ? state => <Items>{children(state)}</Items> : <Items>{children}</Items>}
    </parts.Root>
  )
}
export const ToolbarButton = parts.Button
export const ToolbarLink = parts.Link
export const ToolbarInput = parts.Input
export const ToolbarSeparator = parts.Separator

/** Lets toggles join the toolbar. */
function Items({ children }: { readonly children: ReactNode }) {
  const { api } = useRequiredHandle(toolbar)
  return <ToolbarScope value={api.internal.scope}>{children}</ToolbarScope>
}
