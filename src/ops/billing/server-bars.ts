import { shortText } from '#src/lib/cut-text.ts'

const SHOWN = 8
const LONGEST_NAME = 14

/** The bars of the busiest servers. Each has a name of its own, else the chart would take two for one. */
export function serverBars(servers: readonly { readonly name: string; readonly usedHours: number }[]) {
  const known = new Map<string, number>()
  return servers.slice(0, SHOWN).map(({ name, usedHours }) => {
    const short = shortText(name, LONGEST_NAME)
    const number = (known.get(short) ?? 0) + 1
    known.set(short, number)
    return { name: number === 1 ? short : `${short} (${number})`, hours: usedHours }
  })
}
