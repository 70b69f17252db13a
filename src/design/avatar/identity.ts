/** The tints that tell people and things apart. */
export const identityTints = ['blue', 'teal', 'indigo', 'violet', 'green', 'amber', 'orange', 'cyan', 'pink'] as const
export type IdentityTint = (typeof identityTints)[number]

/** The tint that belongs to an id: always the same one. */
export function identityTint(id: string): IdentityTint {
  let hash = 0
  for (let index = 0; index < id.length; index++) hash = (hash * 31 + id.charCodeAt(index)) % 1024
  return identityTints[hash % identityTints.length] ?? 'blue'
}

/** What stands in an avatar without a picture: the first letters of two words, or two letters of one. */
export function identityInitials(name: string): string {
  const [first = '', second] = name.split(/[\s_-]+/).filter(Boolean)
  const letters = second === undefined ? lettersOf(first).slice(0, 2) : [lettersOf(first)[0], lettersOf(second)[0]]
  return letters.join('').toUpperCase() || 'OP'
}

const segmenter = new Intl.Segmenter()
/** As people count them: an emoji is one, whatever it is made of. */
const lettersOf = (word: string) => Array.from(segmenter.segment(word), ({ segment }) => segment)
