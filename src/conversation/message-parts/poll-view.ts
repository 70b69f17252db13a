/** A poll as one person sees it. */
export type PollView = {
  readonly answers: readonly PollViewAnswer[]
  readonly multi: boolean
  readonly closed: boolean
  /** How many different people voted. */
  readonly voters: number
}

export type PollViewAnswer = { readonly text: string; readonly count: number; readonly mine: boolean }
