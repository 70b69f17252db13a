export const threadComposerWords = {
  boxLabel: 'Message this thread',
  plusLabel: 'Add to this thread',
  addFiles: 'Add files or photos',
} as const

export const threadPaneWords = {
  actions: 'Thread actions',
  fork: 'Fork',
  titleLabel: 'Thread title',
  save: 'Save',
  back: 'Back to threads',
} as const

/** Stored where a message has files alone. */
export const FILES_ONLY_TEXT = 'Sent a file.'
