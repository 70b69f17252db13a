import { createContext } from 'react'

type ProjectPlace = {
  readonly id: string
  readonly name: string
  readonly botName?: (botId: string) => string | undefined
  readonly openRepository?: () => void
  /** The viewer may only read the project. */
  readonly readOnly?: boolean
  /** Keys of the mirror rows whose stop still holds. */
  readonly mirrorStops?: readonly string[]
}

/** The project or channel around a timeline. */
export const ProjectPlaceContext = createContext<ProjectPlace | undefined>(undefined)

/** What a timeline's rows know of their surroundings. */
export type TimelinePlace = Pick<ProjectPlace, 'botName' | 'openRepository' | 'readOnly' | 'mirrorStops'> & {
  readonly projectId: string
  readonly projectName: string
  /** Empty outside of a server. */
  readonly serverId: string
  readonly personName: (personId: string) => string
  /** Goes to a path of the application. */
  readonly open: (path: string) => void
  readonly threadPath: (threadId: string) => string
  /** The timeline is a thread's own. */
  readonly inThread?: boolean
}
