import { componentRecord } from '../components/component-record.ts'
import { buttonText, componentButtons } from '../components/page-buttons.ts'
import { holdsComponent, type ShownComponent } from '../components/shown-component.ts'
import { isCovered } from '../components/visibility.ts'
import { isNotFound } from './agent-error.ts'
import { findComponent } from './find-component.ts'
import { isSameName } from './words.ts'

/** The one component in front with a button of that text, where the text itself names nothing there to press. */
export function buttonOwner(text: string, shown: readonly ShownComponent[]): ShownComponent | undefined {
  const inFront = shown.filter(component => !isCovered(component))
  try {
    const named = findComponent(text, inFront, { action: 'press' })
    if (componentRecord(named).actions.includes('press')) return undefined
  } catch (error) {
    if (!isNotFound(error)) return undefined
  }
  const owners = inFront.filter(component =>
    componentButtons(component).some(button => isSameName(buttonText(button), text)),
  )
  const innermost = owners.filter(owner => !owners.some(other => other !== owner && holdsComponent(owner, other)))
  return innermost.length === 1 ? innermost[0] : undefined
}
