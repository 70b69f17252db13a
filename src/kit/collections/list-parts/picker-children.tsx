import { type ElementType, type ReactNode, useLayoutEffect } from 'react'
import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import type { AnyFactory } from '#kit/core/declaring/define-component.ts'
import { requireHandle as useRequiredHandle } from '#kit/core/parts/part-scope.ts'
import { learnMenuLabels } from '#kit/menus/learn-menu-labels.ts'
import { usePublishController } from '#kit/overlays/popup/outside-trigger.tsx'
import { ContainerOf } from '#kit/overlays/popup/portal.tsx'
import { DefaultContent } from './default-content.tsx'
import { HiddenFormFields } from './hidden-form-fields.tsx'
import type { PickerInternal } from './picker-internal.ts'
import type { PickerState } from './picker-state.ts'

type PickerFactory = AnyFactory & {
  (options: never): ComponentInstance<PickerState, { readonly internal: PickerInternal }>
}
type Props = {
  readonly component: PickerFactory
  readonly container: HTMLElement | null | undefined
  readonly controller: object | undefined
  /** The mark of selected items, which is no part of their labels. */
  readonly indicator: ElementType
  /** What shows the root's `items` where the page has no content of its own. */
  readonly content: ReactNode
  readonly children: ReactNode
}

/** What stands inside the root of a picker. */
export function PickerChildren({ component, container, controller, indicator, content, children }: Props) {
  const handle = useRequiredHandle(component)
  usePublishController(controller, handle)
  learnMenuLabels(handle.api, children, [indicator])
  useLayoutEffect(() => renewLabels(handle.api.internal))
  return (
    <>
      <ContainerOf handle={handle} container={container}>
        <DefaultContent fallback={handle.state.items && content}>{children}</DefaultContent>
      </ContainerOf>
      <HiddenFormFields component={component} />
    </>
  )
}

/** Selected items may have been rendered with another text. */
function renewLabels({ listbox, selection }: PickerInternal) {
  for (const key of selection.keys()) {
    const item = listbox.element(key) && listbox.find(key)
    if (item) listbox.remember(key, item.label, item.value, item.keywords)
  }
  selection.queueLabels()
}
