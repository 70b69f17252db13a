import { useLayoutEffect, useReducer } from 'react'
import { subscribePart } from '../parts/bind-part.ts'
import type { ComponentHandle } from './component-handle.ts'
import type { PartsAround } from '../declaring/component-instance.ts'
import type { ComponentMount } from './component-mount.ts'
import { shallowEqual } from '../state/equality.ts'
import type { AnyProps } from './merge-props.ts'
import { pagePart } from './page-part.ts'
import { noteOwnId } from '../parts/part-ids.ts'
import { type PartRender, takeRender } from './part-render.ts'
import type { PartProps } from '../parts/part.ts'
import { countRenders } from './use-component.ts'

/** How `bindParts` renders a part. */
export type Bound = {
  /** The properties that aren't the element's. */
  readonly taken: ReadonlySet<string>
  /** Where the same component keeps the instance, its effects run with the part's. */
  readonly mount?: ComponentMount
  readonly options?: AnyProps
}

const UNBOUND = {}

/** One part of a component; the caller renders again when what it shows changes. */
export function usePart(
  handle: ComponentHandle,
  slot: string,
  slotProps: PartProps,
  around: PartsAround,
  needsState: boolean,
  ownId?: string,
  { mount, options }: Partial<Bound> = UNBOUND,
): PartRender {
  const [, renderAgain] = useReducer(countRenders, 0)
  const part = handle.instance.part(slot, slotProps, true)
  const page = pagePart(part)
  const props = shallowEqual(part.props, slotProps) ? part.props : slotProps
  const render = takeRender(part, handle, around, props, needsState)
  page.noted = render
  if (!part.el) noteOwnId(part, ownId)

  const signature = part.declared.spec.selects?.selectionSignature(part, props)
  useLayoutEffect(() => {
    const unmount = mount?.mount(renderAgain)
    page.enter()
    const stop = subscribePart(part, () => page.isOutdated() && renderAgain(), page.noted?.props)
    return () => {
      stop()
      page.leave()
      unmount?.()
    }
  }, [part, page, mount, signature])
  useLayoutEffect(() => {
    if (options) mount?.show(handle, options)
    if (page.show(render)) renderAgain()
  })
  return render
}
