import { functionOf, hasFunction } from '../components/component-interface.ts'
import { isOpen } from '../components/component-state.ts'
import { confirmText } from '../components/confirm-text.ts'
import { recordItems } from '../components/record-items.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { sameChangeValue } from '#kit/core/state/change-log.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { type AgentPage, waitForFrames } from './agent-page.ts'
import { MAX_LOADING_WAITS, watchLoading } from './loading.ts'
import type { RevealStep } from './reveal-steps.ts'

const MAX_WAITS = 30

/** How a change is made: as it is, or as one that will be taken back. */
type Make = <T>(change: () => T) => T

/** Opens a section unless a person must agree to it or the agent may not; gives what closes it again. */
export async function openSection(
  page: AgentPage,
  step: RevealStep,
  make: Make = change => change(),
): Promise<(() => Promise<void>) | undefined> {
  const component = page.component(step.ref)
  if (!component || needsPerson(component, step)) return undefined
  const { entry, instance } = component
  const choosesItem = hasFunction(instance, 'setValue')
  const action = choosesItem ? 'setValue' : 'setOpen'
  const { ref, component: kind, label } = entry
  const request = { ref, component: kind, label, action, args: [step.item.value] }
  // `isExploring` tells the person who decides that the section will be closed again.
  const refusal = await make(() => page.findRefusal(request))
  const now = page.component(step.ref)
  if (refusal || page.isCancelled || !now || needsPerson(now, step)) return undefined

  const key = choosesItem ? 'value' : 'open'
  const read = () => (choosesItem ? valueAt(instance.get(), key) : isOpen(instance))
  const before = read()
  const isAsBefore = () => sameChangeValue(read(), before)
  const set = async (value: unknown) => {
    make(() => page.change(() => functionOf(instance, action)?.(value)))
    await page.settle()
  }
  const isLoading = watchLoading()
  await set(step.item.value)
  await page.waitWhile(isAsBefore, MAX_WAITS)
  if (isAsBefore()) return undefined
  await page.waitWhile(isLoading, MAX_LOADING_WAITS) // as a tab that was never shown does
  return async () => {
    await set(before)
    for (let round = 0; round < MAX_WAITS && !isAsBefore(); round++) await waitForFrames()
    page.forget()
  }
}

/** Marks count where something changes, not those of other items. */
function needsPerson(component: ShownComponent, { item, swaps }: RevealStep): boolean {
  const { instance, parts } = component
  const others = new Set(recordItems(component).items?.map(({ value }) => value))
  others.delete(String(item.value))
  if (swaps) others.delete(String(valueAt(instance.get(), 'value')))
  return confirmText(parts.filter(({ key }) => !others.has(key)).map(({ el }) => el)) !== ''
}
