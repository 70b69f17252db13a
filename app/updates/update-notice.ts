import type { Settings } from '#bridge/settings.ts'
import type { ShellState } from '#bridge/shell-state.ts'

export type UpdateChannel = Settings['updateChannel']

/** What the windows show of updates. */
export type UpdateNotice = Pick<ShellState, 'update' | 'updateStatus'>

/** The state that the main process shares with its windows, as far as updates need it. */
export type NoticeBoard = {
  state(): UpdateNotice
  update(patch: Partial<UpdateNotice>): void
}
