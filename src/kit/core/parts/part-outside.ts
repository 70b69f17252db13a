import { type ComponentHandle, NOTHING_AROUND } from '../react/component-handle.ts'
import type { AnyProps } from '../react/merge-props.ts'
import { partProps } from '../react/part-props.ts'
import { takeRender } from '../react/part-render.ts'
import type { PartProps } from './part.ts'

/** Whether a part would be rendered now, for whoever puts something around it. */
export const isPartPresent = (handle: ComponentHandle, slot: string, props: PartProps = {}): boolean =>
  look(handle, slot, props).isPresent

/** The properties for an element that stands for a part without being rendered as one. */
export function partPropsOutside(
  handle: ComponentHandle,
  slot: string,
  props: PartProps = {},
  elementProps: AnyProps = {},
): Record<string, unknown> {
  const { part, attributes } = look(handle, slot, props)
  return partProps(part, attributes, elementProps)
}

const look = (handle: ComponentHandle, slot: string, props: PartProps) =>
  takeRender(handle.instance.part(slot, props, true), handle, NOTHING_AROUND, props, false)
