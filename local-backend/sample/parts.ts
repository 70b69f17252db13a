import type { Backend } from '../backend.ts'
import { fillBoard } from './board.ts'
import { fillBots } from './bots.ts'
import { fillConnectors } from './connectors.ts'
import { fillInfrastructure } from './infrastructure.ts'
import { fillKeepingOrder } from './keeping-order.ts'
import { fillLibrary } from './library.ts'
import { fillWallets } from './money.ts'
import { fillOperations } from './operations.ts'
import type { Name } from './people.ts'
import { fillCode, fillSchedule } from './project-code.ts'
import { fillSessionTalk } from './session-talk.ts'
import { fillThreads } from './project-threads.ts'
import { fillUsage } from './usage.ts'
import { fillTrunk } from './trunk.ts'

/** What the parts of the sample build on: the team's server, and the project on which it works. */
export type Sample = Pick<Backend, 'call' | 'change'> & {
  readonly serverId: string
  /** Everybody in the server may write in it. */
  readonly projectId: string
  readonly idOf: (name: Name) => string
  readonly hoursAgo: (hours: number) => Date
}

/** What the team has beside its talks. A part may use what those before it made. */
export const parts: readonly ((sample: Sample) => void)[] = [
  fillBoard,
  fillBots,
  fillConnectors,
  fillLibrary,
  fillCode,
  fillThreads,
  fillSessionTalk,
  fillSchedule,
  fillWallets,
  fillTrunk,
  fillInfrastructure,
  fillOperations,
  fillUsage,
  fillKeepingOrder,
]
