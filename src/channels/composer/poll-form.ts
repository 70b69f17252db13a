/** The backend takes no longer ones. */
export const MAX_QUESTION_CHARS = 300
export const MAX_ANSWER_CHARS = 80
const MIN_ANSWERS = 2
const MAX_ANSWERS = 10

export type Poll = { readonly question: string; readonly answers: readonly string[]; readonly multi?: boolean }

type AnswerRow = { readonly key: number; readonly text: string }
type PollForm = {
  readonly question: string
  readonly rows: readonly AnswerRow[]
  /** People may pick more than one. */
  readonly multi: boolean
  /** The key of the row that comes next. */
  readonly next: number
}

export const emptyPollForm: PollForm = {
  question: '',
  rows: [
    { key: 0, text: '' },
    { key: 1, text: '' },
  ],
  multi: false,
  next: 2,
}

/** The question and the answers, each in a line of its own. */
export const pollText = ({ question, rows }: PollForm): string =>
  [question, ...rows.flatMap(({ text }) => text || [])].join('\n')

/** The form that a kept text was. */
export function pollForm(text: string, multi: boolean): PollForm {
  const [question = '', ...answers] = text.split('\n')
  const filled = answers.reduce((form, answer, key) => editAnswer(form, key, answer), emptyPollForm)
  return { ...filled, question, multi }
}

export const canRemoveAnswers = ({ rows }: PollForm): boolean => rows.length > MIN_ANSWERS

export const editAnswer = (form: PollForm, key: number, text: string): PollForm =>
  withSpareRow({ ...form, rows: form.rows.map(row => (row.key === key ? { key, text } : row)) })

export const removeAnswer = (form: PollForm, key: number): PollForm =>
  withSpareRow({ ...form, rows: form.rows.filter(row => row.key !== key) })

/** There is always an empty row to go on with. */
function withSpareRow(form: PollForm): PollForm {
  const { rows, next } = form
  if (!rows.at(-1)?.text.trim() || rows.length >= MAX_ANSWERS) return form
  return { ...form, rows: [...rows, { key: next, text: '' }], next: next + 1 }
}

/** What the form asks, once there is a question with two different answers. */
export function pollOf({ question, rows, multi }: PollForm): Poll | undefined {
  const answers = new Map<string, string>()
  for (const { text } of rows) {
    const answer = text.trim()
    const known = answer.toLowerCase()
    if (answer && !answers.has(known)) answers.set(known, answer)
  }
  if (!question.trim() || answers.size < MIN_ANSWERS) return undefined
  return { question: question.trim(), answers: Array.from(answers.values()), multi }
}
