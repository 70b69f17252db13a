import { useCallback, useSyncExternalStore } from 'react'
import type { ComponentHandle } from '#kit/core/react/component-handle.ts'
import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import type { AnyFactory } from '#kit/core/declaring/define-component.ts'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import { requireHandle } from '#kit/core/parts/part-scope.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import type { ValueControl } from './value-control.ts'

type ListApi = { readonly internal: Pick<ValueControl, 'fieldKeys'> }
type ListFactory = AnyFactory & { (options: never): ComponentInstance<object, ListApi> }

/** Carries the value of the list component around it into the form. */
export function HiddenFormFields({ component }: { readonly component: ListFactory }) {
  const handle = requireHandle(component)
  return (
    <>
      {useRenderedPart(handle, 'form-input', {}, { render: renderTextarea })}
      {useFieldKeys(handle.instance).map(key => (
        <ValueInput key={key} handle={handle} value={key} />
      ))}
    </>
  )
}

function useFieldKeys(instance: ComponentInstance<object, ListApi>) {
  const subscribe = useCallback((listener: () => void) => instance.subscribe(listener), [instance])
  return useSyncExternalStore(subscribe, instance.api.internal.fieldKeys)
}

const ValueInput = ({ handle, value }: { readonly handle: ComponentHandle; readonly value: string }) =>
  useRenderedPart(handle, 'value-input', { id: value, value }, {}, 'input')

/** The kit writes the value itself; React would ask who listens to its changes. */
const renderTextarea = ({ value, ...props }: AnyProps) => <textarea {...props} defaultValue={String(value)} />
