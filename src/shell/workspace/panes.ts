import { useMemo, useSyncExternalStore } from 'react'
import { createListeners } from '#src/lib/listeners.ts'
import { useStore } from '#src/lib/use-store.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { initialPanes, type WorkspacePanes } from '#src/navigation/workspace-panes.ts'

const panes = valueStore(initialPanes)
const choices = createListeners()

export const getPanes = panes.get
export const useNavigationOpen = () => useSyncExternalStore(panes.subscribe, () => panes.get().navigationOpen)

/** Hears when the person here opens or closes a pane, which followers then see. */
export const onPanesChosen = choices.add

/** Shows the panes of somebody who is followed. Nobody hears of it. */
export const showPanes = (shown: Partial<WorkspacePanes>): void => {
  const next = { ...panes.get(), ...shown }
  if (hasChanged(next)) panes.set(next)
}

function choosePanes(chosen: Partial<WorkspacePanes>) {
  const next = { ...panes.get(), ...chosen }
  if (!hasChanged(next)) return
  panes.set(next)
  choices.tell()
}
const hasChanged = (next: WorkspacePanes) => {
  const { navigationOpen, projectPanelOpen, projectFocused } = panes.get()
  return (
    next.navigationOpen !== navigationOpen ||
    next.projectPanelOpen !== projectPanelOpen ||
    next.projectFocused !== projectFocused
  )
}

export const setNavigationOpen = (navigationOpen: boolean): void => choosePanes({ navigationOpen })
export const setProjectPanelOpen = (projectPanelOpen: boolean): void => choosePanes({ projectPanelOpen })
export const setProjectFocused = (projectFocused: boolean): void => choosePanes({ projectFocused })

/** What `WorkspacePanesContext` gives the project screens. */
export function useProjectPanes() {
  const { projectPanelOpen, projectFocused } = useStore(panes)
  return useMemo(
    () => ({ projectPanelOpen, projectFocused, setProjectPanelOpen, setProjectFocused }),
    [projectPanelOpen, projectFocused],
  )
}

export const useProjectPanel = () => {
  const { projectPanelOpen, projectFocused } = useProjectPanes()
  return { panelOpen: projectPanelOpen, projectFocused }
}
