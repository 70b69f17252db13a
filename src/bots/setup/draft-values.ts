/** What a draft shows of a bot, in the order in which it is filled in. */
export const draftFields = ['Name', 'Job', 'Tone', 'Face'] as const
export type DraftField = (typeof draftFields)[number]
export type DraftValues = Readonly<Record<DraftField, string>>

type BotProfile = {
  readonly name: string
  readonly job?: string | undefined
  readonly personality?: string | undefined
  readonly face?: string | undefined
}

export const emptyDraft: DraftValues = { Name: '', Job: '', Tone: '', Face: '' }

export const draftValuesOf = ({ name, job = '', personality = '', face = '' }: BotProfile): DraftValues => ({
  Name: name,
  Job: job,
  Tone: personality,
  Face: face,
})

/** The fields that something is written into. A bot that is changed keeps the others. */
export const fieldsToFill = (start: DraftValues, target: DraftValues, isChange: boolean): DraftField[] =>
  draftFields.filter(field => (isChange ? target[field] !== start[field] : target[field] !== ''))

const SHORT = 10
const MIN_FRAMES = 2
const MAX_FRAMES = 18

/** What a field shows one after the other while its text is typed. */
export function typingFrames(field: DraftField, value: string): string[] {
  if (value === '') return []
  const isWhole = field === 'Name' || value.length <= SHORT
  const step = field === 'Job' ? 4 : 2
  const count = isWhole ? value.length : Math.min(MAX_FRAMES, Math.max(MIN_FRAMES, Math.ceil(value.length / step)))
  return Array.from({ length: count }, (_, index) => value.slice(0, Math.ceil((value.length * (index + 1)) / count)))
}
