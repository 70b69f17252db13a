import { PollCard } from './poll-card.tsx'
import type { PollView } from './poll-view.ts'

const saved = () => Promise.resolve()

export const lunch: PollView = {
  answers: [
    { text: 'Thursday at noon', count: 4, mine: false },
    { text: 'Friday, after the release has gone out and nobody has to look at graphs any more', count: 2, mine: false },
    { text: 'Not at all', count: 0, mine: false },
  ],
  multi: false,
  closed: false,
  voters: 6,
}
const [first, ...others] = lunch.answers
export const voted: PollView = { ...lunch, voters: 7, answers: [{ ...first!, count: 5, mine: true }, ...others] }

export const examples = {
  'before a vote': <PollCard poll={lunch} onVote={saved} />,
  'after a vote, by its author': <PollCard poll={{ ...voted, multi: true }} onVote={saved} onClose={saved} />,
  ended: <PollCard poll={{ ...voted, closed: true }} onVote={saved} onClose={saved} />,
  'still being sent': <PollCard poll={{ ...lunch, voters: 0 }} />,
}
