import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { isTextField } from '#kit/text-entry/text-control.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { agentName, agentText } from './agent-text.ts'
import { functionOf } from './component-interface.ts'
import { isButton } from './page-buttons.ts'
import { partsInSlot, type ShownPart, subjectOf, unkeyedPart } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'

const LABEL_LENGTH = 80

/** What the component is called: by the parts that are not hidden, else by all. */
export function findLabel(instance: ComponentInstance, parts: readonly ShownPart[]): string | undefined {
  const visible = parts.filter(({ el }) => !surroundingsOf(el).isHidden)
  const label = labelOf(instance, visible)
  return label || (visible.length < parts.length && labelOf(instance, parts)) || undefined
}

function labelOf(instance: ComponentInstance, parts: readonly ShownPart[]): string {
  for (const find of SOURCES) {
    const label = find(parts, instance)
    if (label) return label
  }
  return ''
}

type Source = (parts: readonly ShownPart[], instance: ComponentInstance) => string | undefined

const SOURCES: readonly Source[] = [
  parts => {
    const labels = partsInSlot(parts, 'label')
    const [first] = labels
    const label = labels.every(({ key }) => key === first?.key) ? first : unkeyedPart(labels, 'label')
    const isOfItem = label && partsInSlot(parts, 'item').some(({ key }) => key === label.key)
    return label && !isOfItem ? cutLabel(agentText(label.el)) : ''
  },
  parts => nameOfPart(unkeyedPart(parts, 'group') ?? unkeyedPart(parts, 'root')),
  parts => cutLabel(subjectOf(parts)?.dataset['agentSubject'] ?? ''),
  (parts, instance) => {
    const control = textControl(instance, parts)
    const isBeside = (slot: string) => !partsInSlot(parts, slot).some(({ el }) => el.contains(control ?? null))
    const isInHeader = partsInSlot(parts, 'trigger').length === 0 && !isBeside('header')
    return control && (isBeside('content') || isInHeader) ? agentName(control) : ''
  },
  parts => {
    const root = unkeyedPart(parts, 'root')
    const titles = ['title', 'heading', 'trigger'].map(slot => partsInSlot(parts, slot)[0])
    for (const part of [...titles, root && isButton(root.el) ? root : undefined]) {
      const text = nameOfPart(part) || (part && ownText(part))
      if (text) return text
    }
    return ''
  },
  parts => {
    const isOutside = ({ el }: ShownPart) =>
      !partsInSlot(parts, 'content').some(content => content.el !== el && content.el.contains(el))
    for (const part of remainingParts(parts).filter(isOutside)) {
      const name = agentName(part.el)
      if (name) return name
    }
    return ''
  },
]

const nameOfPart = (part: ShownPart | undefined) => part && agentName(part.el)
const cutLabel = (text: string) => cutText(text, LABEL_LENGTH)

/** A trigger shows the component's value where nothing else names it. */
const ownText = ({ slot, el }: ShownPart) =>
  slot === 'trigger' && surroundingsOf(el).isSecret ? '' : cutLabel(agentText(el))

/** Unkeyed parts, the content, keyed parts that stand alone, then all keyed parts when they belong together. */
function remainingParts(parts: readonly ShownPart[]): readonly ShownPart[] {
  const keyed = parts.filter(({ key }) => key !== '')
  const content = partsInSlot(parts, 'trigger').length > 0 ? partsInSlot(keyed, 'content') : []
  const alone = keyed.filter(
    part =>
      !part.slot.startsWith('group') &&
      !surroundingsOf(part.el).isHidden &&
      !parts.some(other => other !== part && other.slot === part.slot) &&
      !parts.some(other => other !== part && other.key === part.key && !other.el.contains(part.el)),
  )
  const together = keyed.every(({ key }) => key === keyed[0]?.key) ? keyed : []
  return [...parts.filter(({ key }) => key === ''), ...content, ...alone, ...together]
}

/** The native text field in which the component is written. */
function textControl(instance: ComponentInstance, parts: readonly ShownPart[]): HTMLElement | undefined {
  const control = unkeyedPart(parts, 'input')?.el ?? partsInSlot(parts, 'control').find(({ el }) => isTextField(el))?.el
  if (control) return control
  const given = givenControl(instance)
  return given instanceof Element && isTextField(given) && !surroundingsOf(given).isOffLimits ? given : undefined
}

/** A field finds its control itself, and suggestions belong to an editor that stands elsewhere. */
function givenControl(instance: ComponentInstance): unknown {
  if (instance.name === 'field') return functionOf(instance, 'control')?.()
  if (instance.name !== 'trigger-menu') return undefined
  const editor = functionOf(instance, 'editor', true)?.() as { readonly element?: unknown } | undefined
  return editor?.element
}
