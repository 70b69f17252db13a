import { useLayoutEffect, useReducer } from 'react'
import { subscribePart } from './bind-part.ts'
import type { ComponentHandle } from './component-handle.ts'
import type { PartsAround } from './component-instance.ts'
import { shallowEqual } from './equality.ts'
import { pagePart } from './page-part.ts'
import { noteOwnId } from './part-ids.ts'
import { type PartRender, takeRender } from './part-render.ts'
import type { Part, PartProps } from './part.ts'

/** One part of a component; the caller renders again when what it shows changes. */
export function usePart(
  handle: ComponentHandle,
  slot: string,
  slotProps: PartProps,
  around: PartsAround,
  needsState: boolean,
  ownId?: string,
): { readonly part: Part; readonly render: PartRender } {
  const [, renderAgain] = useReducer(count, 0)
  const part = handle.instance.part(slot, slotProps, true)
  const page = pagePart(part)
  const props = shallowEqual(part.props, slotProps) ? part.props : slotProps
  const render = takeRender(part, handle, around, props, needsState)
  page.noted = render
  if (!part.el) noteOwnId(part, ownId)

  useLayoutEffect(() => {
    if (page.show(render)) renderAgain()
  })
  const signature = part.declared.spec.selects?.selectionSignature(part, props)
  useLayoutEffect(() => {
    const stop = subscribePart(part, () => page.isOutdated() && renderAgain(), page.noted?.props)
    return () => {
      stop()
      page.leave()
    }
  }, [part, page, signature])
  return { part, render }
}

const count = (renders: number) => renders + 1
