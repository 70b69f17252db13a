import type { BotScreenSession } from '../screen-tool/screen-stores.ts'

export const isLive = ({ carryOn }: BotScreenSession) => carryOn === undefined

/** The walk that the person is on, or else the last one: walks that are over stay in the list. */
export const currentWalk = (walks: readonly BotScreenSession[]): BotScreenSession | undefined =>
  walks.find(isLive) ?? walks.at(-1)

export const stopWalks = (walks: readonly BotScreenSession[]) => walks.filter(isLive).forEach(({ stop }) => stop())
