import { waitForRetry as pause } from '#live/retry.ts'
import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { agentLayer } from '#kit/core/state/agent-changes.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { whileBusy } from '#kit/overlays/popup/while-busy.ts'
import { botCursorFeed } from '#src/places/presence/cursor-feed.ts'
import { functionOf, hasFunction } from '../components/component-interface.ts'
import { componentItems, pageItems } from '../components/component-items.ts'
import { isOpen } from '../components/component-state.ts'
import { asExploration } from '../components/exploring.ts'
import { connectedParts } from '../components/shown-component.ts'
import { waitForFrames } from '../finding/agent-page.ts'
import type { AllowCallback } from '../finding/allow.ts'
import { isSameName } from '../finding/words.ts'
import { easeOut, isCalm, moveBotCursor } from './bot-cursor.ts'

const SLIDER_FRAMES = 8
const SLIDER_FRAME_MS = 36
const LIST_MS = 180

/**
 * Shows the steps of one call as a person would make them, right before they are made: a list opens and the cursor goes to
 * the item, a slider glides. What a person had to agree to is just done.
 */
export function showSteps(): AllowCallback {
  const shown = new Set<string>()
  return async ({ ref, component, action, args: [wanted], confirm }, { signal }) => {
    const instance = agentLayer.instanceOf?.(ref)
    if (!instance || action !== 'setValue' || confirm !== undefined || isCalm() || !botCursorFeed.isHeard()) return true
    if (component === 'slider') await glideSlider(instance, wanted, signal)
    else if (typeof wanted === 'string' && hasFunction(instance, 'setOpen') && !isOpen(instance)) {
      const items = componentItems(instance) ?? pageItems(connectedParts(instance))
      const item = items.find(({ value }) => value === wanted) ?? items.find(({ label }) => isSameName(label, wanted))
      const key = `${ref} ${item?.value}`
      // The kit asks once more when it knows which value the label stands for.
      if (item && !shown.has(key)) await pointAtItem(instance, item.value, signal)
      shown.add(key)
    }
    return true
  }
}

async function pointAtItem(instance: ComponentInstance, value: string, signal: AbortSignal) {
  const setOpen = (open: boolean) =>
    asExploration(() => withSource('agent', () => functionOf(instance, 'setOpen')?.(open)))
  const triggers = connectedParts(instance).map(({ el }) => el)
  // The person keeps the focus.
  await whileBusy(triggers, async () => {
    setOpen(true)
    await waitForFrames()
    await pause(LIST_MS, signal)
    const item = connectedParts(instance).find(({ slot, key }) => slot === 'item' && key === value)
    if (item) await moveBotCursor(item.el, signal)
    setOpen(false)
  })
}

/** Its last value is the step's own: that one is committed, those on the way aren't. */
async function glideSlider(instance: ComponentInstance, wanted: unknown, signal: AbortSignal) {
  const start = valueAt(instance.get(), 'value')
  const [from, to] = [onlyNumber(start), onlyNumber(wanted)]
  if (from === undefined || to === undefined) return
  const set = (value: unknown) =>
    withSource('agent', () => functionOf(instance, 'setValue')?.(value, { reason: 'drag' }))
  for (const value of valuesBetween(from, to)) {
    set(Array.isArray(start) ? [value] : value)
    await pause(SLIDER_FRAME_MS, signal)
    if (signal.aborted) return void set(start)
  }
}

function onlyNumber(value: unknown): number | undefined {
  const [first, ...others] = [value].flat()
  return typeof first === 'number' && others.length === 0 ? first : undefined
}

/** Where a slider is on its way, ever slower. */
export function valuesBetween(from: number, to: number): readonly number[] {
  const precision = Number.isInteger(from) && Number.isInteger(to) ? 1 : 100
  const values = Array.from({ length: SLIDER_FRAMES - 1 }, (_, index) => {
    const value = from + (to - from) * easeOut((index + 1) / SLIDER_FRAMES)
    return Math.round(value * precision) / precision
  })
  return [...new Set(values)].filter(value => value !== from && value !== to)
}
