import type { ComponentProps, ReactNode } from 'react'
import { DefaultContent, useContentRegistration } from '#kit/collections/list-parts/default-content.tsx'
import { renderItems } from '#kit/collections/list-parts/render-items.tsx'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import type { OptionsOf } from '#kit/core/declaring/define-component.ts'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { useHandle } from '#kit/core/parts/part-scope.ts'
import { popupContent, popupRoot } from '#kit/overlays/popup/page-parts.tsx'
import { tokenInput } from '../token-input/token-input.ts'
import { triggerMenu } from './trigger-menu.ts'

const parts = bindParts(triggerMenu, {
  content: 'div',
  list: 'div',
  item: 'div',
  group: 'div',
  'group-label': 'div',
  separator: 'div',
})
export const { Item: TriggerMenuItem } = parts

const Root = popupRoot(triggerMenu)
const Content = popupContent(triggerMenu, parts.Content)

export type TriggerMenuRootProps = OptionsOf<typeof triggerMenu> & { readonly children?: ReactNode }

/** Suggestions for the token input around it, or for the given editor. */
export function TriggerMenuRoot({ children, ...options }: TriggerMenuRootProps) {
  const around = useHandle(tokenInput)?.api.editor
  return (
    <Root {...options} editor={options.editor ?? around}>
      <DefaultContent fallback={<TriggerMenuContent />}>{children}</DefaultContent>
    </Root>
  )
}

/** The popup with the suggestions. */
export function TriggerMenuContent({ children = <TriggerMenuList />, ...props }: ComponentProps<typeof parts.Content>) {
  useContentRegistration()
  return <Content {...props}>{children}</Content>
}

/** The list itself, for contents that hold more than that. */
export function TriggerMenuList({ children, ...props }: ComponentProps<typeof parts.List>) {
  const { Item, Group, GroupLabel, Separator } = parts
  return (
    <parts.List {...props}>
      {children ??
        (({ items }) => renderItems({ items, parts: { Item, Group, GroupLabel, Separator }, keyOf: keyOfValue }))}
    </parts.List>
  )
}
