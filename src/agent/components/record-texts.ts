import { cutText } from '#src/lib/cut-text.ts'
import { agentText, describedBy } from './agent-text.ts'
import { hasFunction } from './component-interface.ts'
import { isOpen, REDACTED } from './component-state.ts'
import { isButton } from './page-buttons.ts'
import { agentRegistry } from './registry.ts'
import { connectedParts, partsInSlot, subjectOf, unkeyedPart, type ShownComponent } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'

const MAX_CONTENT = 1500
const TEXT_SLOT = /title|description|error/

/** Titles, descriptions and errors, and what else an open component says. */
export function recordTexts(component: ShownComponent): readonly string[] {
  const { entry, parts } = component
  const named = parts.filter(({ slot, el }) => TEXT_SLOT.test(slot) && !surroundingsOf(el).isHidden)
  const texts = named.map(({ slot, el }) => (entry.isSecret && slot.includes('error') ? REDACTED : agentText(el)))
  return [...texts, ...buttonNotes(component), contentText(component), subjectText(component)].filter(Boolean)
}

/** What the page says about a button, such as the question that it answers. */
function buttonNotes({ parts }: ShownComponent): readonly string[] {
  const root = unkeyedPart(parts, 'root')?.el
  if (!root || !isButton(root)) return []
  const isPrivate = (note: Element) => surroundingsOf(note).isSecret || surroundingsOf(note).isOffLimits
  return describedBy(root).flatMap(note => (isPrivate(note) ? [] : agentText(note)))
}

/** What the component is there for, such as the message whose menu it is. */
function subjectText({ parts }: ShownComponent): string {
  const subject = subjectOf(parts)
  if (!subject || surroundingsOf(subject).isSecret) return ''
  const text = agentText(subject, new Set(subject.querySelectorAll('[role="toolbar"]')))
  return text === subject.dataset['agentSubject'] ? '' : shortened(text)
}

const shortened = (text: string) => (text.length > MAX_CONTENT ? `${cutText(text, MAX_CONTENT)}…` : text)

function contentText({ entry, instance, parts }: ShownComponent): string {
  const [content] = partsInSlot(parts, 'content')
  const holdsValue = hasFunction(instance, 'setValue') || entry.declaration.agent?.items !== undefined
  if (!content || !isOpen(instance) || entry.isSecret || holdsValue) return ''
  const leftOut = new Set<Element>(content.el.querySelectorAll('button, [role="button"]'))
  for (const { slot, el } of parts) if (TEXT_SLOT.test(slot) || slot === 'close') leftOut.add(el)
  for (const other of agentRegistry.entries()) {
    const secret = other.isSecret ? other.instance.deref() : undefined
    if (secret) connectedParts(secret).forEach(({ el }) => leftOut.add(el))
  }
  return shortened(agentText(content.el, leftOut))
}
