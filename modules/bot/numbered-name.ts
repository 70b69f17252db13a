/** The longest name that a bot may have, in characters. */
const LONGEST = 20

/** `Scout-2` for `Scout`. The end of a long name makes room for the number. */
export function numberedName(name: string, number: number): string {
  const ending = `-${number}`
  return `${Array.from(name)
    .slice(0, LONGEST - ending.length)
    .join('')}${ending}`
}
