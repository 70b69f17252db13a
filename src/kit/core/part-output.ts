import type { ElementType, ReactNode } from 'react'
import type { PartScope } from './component-handle.ts'
import { shallowEqual } from './equality.ts'
import type { AnyProps } from './merge-props.ts'
import { type PartRender, sameFields } from './part-render.ts'

/** What a render gave to React, and what it was made from. */
export type PartOutput = {
  readonly node: ReactNode
  readonly tag: ElementType
  readonly elementProps: AnyProps
  /** What the part shares with those inside it. */
  readonly scope: PartScope | undefined
}

/** The output that the page shows, if it would come out the same: React then skips everything inside. */
export function reusableOutput(
  shown: PartRender | undefined,
  render: PartRender,
  { tag, elementProps, scope }: Omit<PartOutput, 'node'>,
): PartOutput | undefined {
  const output = shown?.output
  if (!output || output.tag !== tag || output.scope !== scope || shown.props !== render.props) return undefined
  if (typeof elementProps.render === 'function' || typeof elementProps.children === 'function') return undefined
  if (!shallowEqual(output.elementProps, elementProps)) return undefined
  if (!shallowEqual(shown.attributes, render.attributes)) return undefined
  if (!sameFields(shown.read, shown.state, render.state)) return undefined
  for (const name of shown.read) render.read.add(name)
  return output
}
