import { useEffect, useId, useLayoutEffect, useState } from 'react'
import type { ComponentHandle } from './component-handle.ts'
import { ComponentMount } from './component-mount.ts'
import type { AnyFactory, OptionsOf } from './define-component.ts'
import { runFlush } from './flush-queue.ts'

type MountBox<F extends AnyFactory> = { mount?: ComponentMount<F> }

/** One instance of the component for as long as the calling component is mounted, in step with the options. */
export function useComponent<F extends AnyFactory>(factory: F, options: OptionsOf<F>): ComponentHandle<F> {
  const id = useId()
  const [box, setBox] = useState<MountBox<F>>(makeBox)
  const mount = mountIn(box, factory, id, options)
  const handle = mount.render(options)
  useLayoutEffect(() => {
    if (!mount.isDestroyed) return mount.mount()
    setBox({ mount: mount.revive() })
  }, [mount])
  useLayoutEffect(() => mount.show(handle, options))
  useEffect(runFlush)
  return handle
}

/** Strict mode makes every state twice, but fills only one of the boxes. */
const makeBox = () => ({})

function mountIn<F extends AnyFactory>(box: MountBox<F>, factory: F, id: string, options: OptionsOf<F>) {
  box.mount ??= new ComponentMount(factory, `ui-sdk-${id}`, options)
  return box.mount
}
