import type { useRouter } from '@tanstack/react-router'
import type { FollowHost } from '#src/agent/following/follow-host.ts'
import { type FollowLayout, sharedDialog } from '#src/agent/following/follow-messages.ts'
import { openedItems, showOpenedItems } from '#src/agent/following/opened-items.ts'
import { getPreferences, patchPreferences } from '#src/host/preferences/preferences.ts'
import { navigateTo } from '#src/navigation/navigation.ts'
import { getPanes, showPanes } from '../workspace/panes.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'
import { followedPath, placeOfFollowUrl } from './follow-place.ts'

export type SidePanes = Pick<WorkspaceState, 'pinsFor' | 'setPinsFor' | 'threadsFor' | 'setThreadsFor'> &
  Partial<Pick<WorkspaceState, 'dialog' | 'setDialog'>>
type Router = Pick<ReturnType<typeof useRouter>, 'navigate' | 'state'>

/** Lets follow mode read and set what this window shows. Nothing that it sets is stored. */
export function pageFollowHost(router: Router, sidePanes: () => SidePanes): FollowHost {
  const address = () => router.state.location.href

  function show(layout: FollowLayout, panelWidths: FollowLayout['panelWidths']) {
    const { showMembers, foldedCategories, navigationOpen, projectPanelOpen, projectFocused } = layout
    const preferences = given({ showMembers, foldedCategories, panelWidths })
    if (Object.keys(preferences).length > 0) patchPreferences(preferences)
    showPanes(given({ navigationOpen, projectPanelOpen, projectFocused }))
    const { setPinsFor, setThreadsFor, setDialog } = sidePanes()
    if (layout.pinsFor !== undefined) setPinsFor(layout.pinsFor)
    if (layout.threadsFor !== undefined) setThreadsFor(layout.threadsFor)
    if (layout.dialog !== undefined) setDialog?.(layout.dialog)
    showOpenedItems(layout.openedItems ?? {})
  }

  return {
    getRoute: () => followedPath(address()),
    getPlace: () => placeOfFollowUrl(address()),
    getLayout() {
      const { navigationOpen, projectPanelOpen, projectFocused } = getPanes()
      const { showMembers, foldedCategories, panelWidths } = getPreferences()
      const { pinsFor, threadsFor, dialog, setDialog } = sidePanes()
      const items = openedItems.get()
      return {
        navigationOpen,
        showMembers,
        foldedCategories: [...foldedCategories],
        panelWidths: { ...panelWidths },
        pinsFor,
        threadsFor,
        projectPanelOpen,
        projectFocused,
        ...(setDialog && { dialog: sharedDialog(dialog) }),
        ...(Object.keys(items).length > 0 && { openedItems: items }),
        viewportWidth: window.innerWidth,
        viewportHeight: window.innerHeight,
      }
    },
    applyLayout: layout =>
      show(layout, layout.panelWidths && { ...getPreferences().panelWidths, ...layout.panelWidths }),
    restoreLayout(layout) {
      show(layout, layout.panelWidths)
      showOpenedItems({})
    },
    navigate(route) {
      // Leaders share no private places, so nobody is led into one, such as an invitation or the own settings.
      if (placeOfFollowUrl(route).kind !== 'private') navigateTo(router, followedPath(route))
    },
  }
}

/** What isn't given stays as it is. */
const given = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as {
    [Name in keyof Fields]?: Exclude<Fields[Name], undefined>
  }
