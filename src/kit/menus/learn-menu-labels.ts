import { type ElementType, isValidElement, type ReactElement, type ReactNode } from 'react'
import type { LabelledValue, SelectionModel } from '#kit/collections/list-parts/selection-model.ts'

/** Components whose text names nothing carry this marker. */
const NOT_LABEL = Symbol.for('ui-sdk.not-label')

type ListApi = {
  readonly internal: {
    readonly selection: Pick<SelectionModel, 'learn'>
    readonly keyOf: (value: unknown) => string
  }
}
type Props = {
  readonly value?: unknown
  readonly label?: unknown
  readonly children?: ReactNode
  readonly 'aria-hidden'?: unknown
}

/** Finds the labels of selected values among the children of a list that hasn't been shown yet. */
export function learnMenuLabels(
  { internal: { selection, keyOf } }: ListApi,
  children: ReactNode,
  skipped: readonly ElementType[],
) {
  selection.learn(keys => {
    const missing = new Set(keys)
    const found: LabelledValue[] = []
    const walk = (node: ReactNode) => {
      if (missing.size === 0) return
      if (Array.isArray(node)) return node.forEach(walk)
      if (!isValidElement<Props>(node)) return
      const { type, props } = node
      const key = typeof type === 'string' || props.value === undefined ? undefined : keyOf(props.value)
      const label = key !== undefined && missing.has(key) ? labelOf(node, skipped) : ''
      if (key === undefined || !label) return walk(props.children)
      missing.delete(key)
      found.push({ value: props.value, label })
    }
    walk(children)
    return found
  })
}

function labelOf({ props }: ReactElement<Props>, skipped: readonly ElementType[]): string {
  const text = typeof props.label === 'string' ? props.label : textOf(props.children, skipped)
  return text.replace(/\s+/g, ' ').trim()
}

function textOf(node: ReactNode, skipped: readonly ElementType[]): string {
  if (typeof node === 'string' || typeof node === 'number') return String(node)
  if (Array.isArray(node)) return node.map(each => textOf(each as ReactNode, skipped)).join('')
  if (!isValidElement<Props>(node)) return ''
  const { type, props } = node
  const isSilent = skipped.includes(type as ElementType) || isMarked(type) || 'aria-hidden' in props
  return isSilent ? '' : textOf(props.children, skipped)
}

const isMarked = (type: ReactElement['type']) => typeof type !== 'string' && NOT_LABEL in type
