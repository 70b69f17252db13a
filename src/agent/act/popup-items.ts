import { whileBusy } from '#kit/overlays/popup/while-busy.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { functionOf, hasFunction } from '../components/component-interface.ts'
import { type AgentItem, componentItems, disabledItems, pageItems } from '../components/component-items.ts'
import { asExploration } from '../components/exploring.ts'
import { isOpen } from '../components/component-state.ts'
import { connectedParts, type ShownComponent } from '../components/shown-component.ts'
import { isSameName } from '../finding/words.ts'
import { approve } from './approve.ts'
import type { PlannedAction, StepRun } from './step-run.ts'

const MAX_WAITS = 60
/** Items that are known as data need no long wait, and a popup that closes by itself gets no longer one. */
const FEW_WAITS = 4

/** The component's items. Those that only an open popup shows are read there: it opens without taking the focus. */
export async function readItems(
  run: StepRun,
  planned: PlannedAction,
  wanted: readonly string[],
): Promise<readonly AgentItem[]> {
  const { component } = planned
  const { entry, instance, parts } = component
  const data = componentItems(instance)
  const shown = pageItems(parts)
  const isUnseen = (value: string) => data?.some(item => item.value === value) && !isRendered(run, component, value)
  const needsLook = (!data?.length && shown.length === 0) || wanted.some(isUnseen)
  const canLook = !entry.declaration.agent?.items && hasFunction(instance, 'setOpen') && !isOpen(instance)
  if (!needsLook || !canLook) return data ?? shown
  if (!run.popups.has(instance)) await look(run, planned, wanted, data !== undefined)
  return data ?? run.popups.get(instance)?.items ?? []
}

/** Whether an item is on the page, or was in the popup when that was read. */
export function isRendered({ popups }: StepRun, { instance, parts }: ShownComponent, value: string): boolean {
  const items = [...pageItems(parts), ...(popups.get(instance)?.items ?? [])]
  return items.some(item => item.value === value)
}

async function look(run: StepRun, planned: PlannedAction, wanted: readonly string[], hasData: boolean) {
  const { page, step } = run
  const { instance, parts } = planned.component
  await approve(run, { ...planned, args: step.args ?? [] }, 'make this change')
  const setOpen = (open: boolean) => asExploration(() => page.change(() => functionOf(instance, 'setOpen')?.(open)))
  const shownItems = () => pageItems(connectedParts(instance))
  const isMissing = (items: readonly AgentItem[], text: string) =>
    !items.some(({ value, label }) => value === text || isSameName(label, text))
  const isUnsettled = () => {
    const items = shownItems()
    return items.length === 0 || wanted.some(text => isMissing(items, text))
  }
  const isLoading = () => shownItems().length === 0 || valueAt(instance.get(), 'status') === 'loading'
  const triggers = parts.map(({ el }) => el)
  await whileBusy(triggers, async () => {
    setOpen(true)
    await page.waitWhile(isUnsettled, FEW_WAITS)
    if (!hasData && isOpen(instance)) await page.waitWhile(() => isUnsettled() && isLoading(), MAX_WAITS - FEW_WAITS)
    const opened = connectedParts(instance)
    run.popups.set(instance, { items: pageItems(opened), disabled: disabledItems(instance, opened), parts: opened })
    setOpen(false)
    await page.settle()
  })
}
