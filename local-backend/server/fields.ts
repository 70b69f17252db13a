import { cutText } from '#src/lib/cut-text.ts'

type Given<Fields> = { [Name in keyof Fields]?: Exclude<Fields[Name], null> }

/** The fields that an update gives: one left out keeps its value, null takes it off. */
export function givenFields<Fields extends object>(fields: Fields): Given<Fields> {
  const given = Object.entries(fields).filter(([, value]) => value !== undefined)
  return Object.fromEntries(given.map(([name, value]) => [name, value ?? undefined])) as Given<Fields>
}

export const timeAfter = (time: string, ms: number): string =>
  new Date(Math.min(Date.parse(time) + ms, Date.parse(FOREVER))).toISOString()

/** Whether two ends are so near that the second was asked for by a second press. */
export const isSameTime = (one = '', other = ''): boolean =>
  one === other || Math.abs(Date.parse(one) - Date.parse(other)) < 10_000

/** The beginning of a text in one line, without half a character at its end. Of a long text no more is read. */
export function shortLine(text: string, max: number): string {
  let line = ''
  for (const [word] of text.matchAll(/\S+/g)) {
    line = line ? `${line} ${word}` : word
    if (line.length > max) break
  }
  return cutText(line, max)
}

/** How the pages are told that a mute or a pause has no end. */
export const FOREVER = '9999-12-31T00:00:00.000Z'
