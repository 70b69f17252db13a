import { isOpen } from '../components/component-state.ts'
import { buttonText, componentButtons, pressableRoot, severalTriggers } from '../components/page-buttons.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import { folded, holdsWords, isSameName } from '../finding/words.ts'

/** The buttons that a press of the component may mean, the component itself first. */
export function pressableButtons(component: ShownComponent): readonly HTMLElement[] {
  const { instance, parts } = component
  const buttons = [...componentButtons(component), ...(isOpen(instance) ? [] : severalTriggers(parts))]
  const root = pressableRoot(parts)
  return [...new Set(root && !buttons.includes(root) ? [root, ...buttons] : buttons)]
}

/** The one button that a text means, if there is any: by its whole text, by words of it, or by more than it says. */
export function buttonOfText(component: ShownComponent, text: string): HTMLElement | undefined {
  const buttons = pressableButtons(component).map(el => ({ el, says: buttonText(el) }))
  const tiers = [isSameName, holdsWords, isShortened]
  const matching = tiers.map(matches => buttons.filter(({ says }) => matches(says, text))).find(list => list.length > 0)
  if (matching && matching.length > 1) {
    const { ref } = component.entry
    throw new AgentError(`"${text}" names ${matching.length} buttons in ${ref}. Use the whole text of one.`)
  }
  return matching?.[0]?.el
}

/** Whether the button says the same in fewer words, as "Delete account" does for "Delete the account of Ada". */
function isShortened(says: string, text: string): boolean {
  const [first, ...others] = wordsOf(says)
  const wanted = wordsOf(text)
  if (others.length === 0 || first !== wanted[0]) return false
  let at = 0
  return others.every(word => {
    at = wanted.indexOf(word, at + 1)
    return at > 0
  })
}

const wordsOf = (text: string): readonly string[] => folded(text).match(/[\p{L}\p{M}\p{N}]+/gu) ?? []
