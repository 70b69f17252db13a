import { subscribePart } from '#kit/core/parts/bind-part.ts'
import type { Part } from '#kit/core/parts/part.ts'
import type { TabsApi } from './tabs-api.ts'
import type { TabsState } from './tabs.ts'
import { trackIndicator, writeItemRect } from './track-indicator.ts'

/** Tells the indicator's styles where the selected tab is, or the one under the pointer. */
export function bindIndicator(
  element: HTMLElement,
  part: Part<{ readonly followHover?: boolean }, TabsApi, TabsState>,
): () => void {
  const { internal } = part.api
  return trackIndicator({
    followHover: () => part.props.followHover ?? false,
    list: () => internal.listElement() ?? element.parentElement ?? undefined,
    active: internal.selectedTab,
    itemSelector: '[role="tab"]',
    subscribe: listener => {
      const ends = [subscribePart(part, listener), internal.onTabsChange(listener)]
      return () => ends.forEach(end => end())
    },
    write: rect => writeItemRect(element, '--active-tab', rect),
  })
}
