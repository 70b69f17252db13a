import { useId, useLayoutEffect, useReducer, useRef } from 'react'
import type { ComponentHandle } from './component-handle.ts'
import { ComponentMount } from './component-mount.ts'
import type { AnyFactory, OptionsOf } from '../declaring/define-component.ts'

/** One instance of the component for as long as the calling component is mounted, in step with the options. */
export function useComponent<F extends AnyFactory>(factory: F, options: OptionsOf<F>): ComponentHandle<F> {
  const [, renderAgain] = useReducer(countRenders, 0)
  const mount = useMount(factory, options)
  const handle = mount.render(options)
  useLayoutEffect(() => mount.mount(renderAgain), [mount])
  useLayoutEffect(() => mount.show(handle, options))
  return handle
}

/** The mount alone: the caller starts it and shows its renders. */
export function useMount<F extends AnyFactory>(factory: F, options: OptionsOf<F>): ComponentMount<F> {
  const id = useId()
  const box = useRef<ComponentMount<F>>(undefined)
  box.current ??= new ComponentMount(factory, `ui-sdk-${id}`, options, box)
  return box.current
}

/** The reducer of a component that renders again when it is told to. */
export const countRenders = (renders: number) => renders + 1
