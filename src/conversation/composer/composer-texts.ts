export const composerTexts = {
  /** `place` is its name after its sign, such as `#general`. */
  composer: (place: string): string => `Message ${place}`,
  projectComposer: 'Message this project',
  tooLong: (maxLength: number): string => `Messages here are up to ${maxLength} characters`,
  workingFor: 'Working for',
} as const

export const openChannelListText = 'Open the channel list'
