/** A poll as one person sees it. */
export type PollView = {
  readonly answers: readonly PollViewAnswer[]
  readonly multi: boolean
  readonly closed: boolean
  /** How many different people voted. */
  readonly voters: number
}

export type PollViewAnswer = { readonly text: string; readonly count: number; readonly mine: boolean }

/** What this person has picked after one more click: a second one takes a vote back. */
export const picksAfterVote = ({ answers, multi }: PollView, voted: number): readonly boolean[] =>
  answers.map(({ mine }, index) => (index === voted ? !mine : multi && mine))

/** The poll with other picks of this person. */
export function withPicks(poll: PollView, picks: readonly boolean[]): PollView {
  const answers = poll.answers.map((answer, index) => {
    const mine = picks[index] ?? false
    return { ...answer, mine, count: answer.count + Number(mine) - Number(answer.mine) }
  })
  const voters = poll.voters + Number(hasVoted({ answers })) - Number(hasVoted(poll))
  return { ...poll, answers, voters }
}

export const hasVoted = ({ answers }: Pick<PollView, 'answers'>): boolean => answers.some(({ mine }) => mine)

/** Each answer's part of all votes, in whole per cent. */
export function pollShares({ answers }: PollView): readonly number[] {
  const total = answers.reduce((sum, { count }) => sum + count, 0)
  return answers.map(({ count }) => (total === 0 ? 0 : Math.round((count / total) * 100)))
}
