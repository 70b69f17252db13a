import { createContext } from 'react'

/** Which parts of the workspace show. People who follow somebody see the same ones. */
export type WorkspacePanes = {
  readonly navigationOpen: boolean
  readonly projectPanelOpen: boolean
  /** The project has the whole width to itself. */
  readonly projectFocused: boolean
}

export const initialPanes: WorkspacePanes = { navigationOpen: true, projectPanelOpen: true, projectFocused: false }

type ProjectPanes = Omit<WorkspacePanes, 'navigationOpen'> & {
  readonly setProjectPanelOpen: (open: boolean) => void
  readonly setProjectFocused: (focused: boolean) => void
}

/** The workspace's, for the screens in it. */
export const WorkspacePanesContext = createContext<ProjectPanes>({
  ...initialPanes,
  setProjectPanelOpen() {},
  setProjectFocused() {},
})
