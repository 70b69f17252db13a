import type { Starter } from '#modules/bot/data.ts'

/** The ready-made bots that anybody can begin with. */
export const starters: readonly Starter[] = [
  {
    name: 'Scout',
    line: 'Finds answers and says where they stand',
    job: 'Answer questions about this place and its projects. Look things up before you answer, and name your sources.',
    tone: 'Short and friendly',
    face: 'scout',
  },
  {
    name: 'release-notes',
    line: 'Writes down what changed',
    job: 'Keep the list of what changed since the last release, in words that people who use the product understand.',
    tone: 'Plain and exact',
    face: 'release-notes',
  },
  {
    name: 'Triage',
    line: 'Sorts what comes in',
    job: 'Read new reports, ask for what is missing, and say who could look into each of them.',
    tone: 'Calm and thorough',
    face: 'triage',
  },
]
