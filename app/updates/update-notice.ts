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

/**
 * The one notice of updates, which two kinds share: those of the application and those of its pages alone. Here stands
 * which of them may show itself.
 */
export function updateNotice(board: NoticeBoard) {
  const isOfPages = () => board.state().updateStatus?.kind === 'reload'
  return {
    isOfPages,
    isAnnounced: () => board.state().update !== null,
    isReady: () => board.state().updateStatus?.phase === 'ready',
    /** An update of the whole application comes first: it brings pages of its own. */
    isTakenByApplication(): boolean {
      const { update, updateStatus } = board.state()
      return Boolean(updateStatus) && !isOfPages() && (update !== null || updateStatus?.phase === 'downloading')
    },

    /** New pages that are announced keep their notice until there is an update of the whole application. */
    showStep(updateStatus: UpdateNotice['updateStatus']): void {
      if (!isOfPages()) board.update({ updateStatus })
    },
    showDownload: (percent?: number) => board.update({ updateStatus: { phase: 'downloading', percent } }),
    announceApplication: (version: string, message?: string) =>
      board.update({ update: version, updateStatus: { phase: 'ready', message } }),
    showFailure: (message: string) => board.update({ update: null, updateStatus: { phase: 'error', message } }),

    announcePages: (id: string) => board.update({ update: id, updateStatus: { phase: 'ready', kind: 'reload' } }),
    withdrawPages(): void {
      if (isOfPages()) board.update({ update: null, updateStatus: null })
    },
  }
}
