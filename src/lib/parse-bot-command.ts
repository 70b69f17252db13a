const COMMAND = /^\s*\/(?:bot|meet)(?=\s|$)/i
const PACE = /^(?:fast|expert)(?=\s|$)/
const FLAG = /^--(model|ttl)\s+(\S+)(?=\s|$)/i
/** What `/bot` does besides making a bot. */
const OTHER_USE = /^(?:dismiss|remember|forget|pause|resume)(?=\s|$)/

export type BotCommand = {
  /** What the new bot should do; empty for `/bot` alone. */
  readonly job: string
  readonly pace?: string
  readonly model?: string
}

/** Reads a text that asks for a new bot. Nothing for any other text. */
export function parseBotCommand(text: string): BotCommand | undefined {
  const [start] = COMMAND.exec(text) ?? []
  if (start === undefined) return undefined
  let rest = text.slice(start.length).trimStart()
  const [pace] = PACE.exec(rest) ?? []
  if (pace) rest = rest.slice(pace.length).trimStart()

  let model: string | undefined
  for (let flag = FLAG.exec(rest); flag; flag = FLAG.exec(rest)) {
    const [all, name = '', value] = flag
    if (name.toLowerCase() === 'model') {
      if (model !== undefined) return undefined
      model = value
    }
    rest = rest.slice(all.length).trimStart()
  }
  if (rest.startsWith('--') || OTHER_USE.test(rest)) return undefined
  return { job: rest.trim(), ...(pace && { pace }), ...(model && model !== 'default' && { model }) }
}

const NAMED_JOB = /^([\p{L}\d][\p{L}\d_-]{0,19}):\s*([^]+)$/u

/** Takes the name off a job such as `Scout: look for news`. */
export function splitBotName(wanted: string): { readonly name?: string; readonly job: string } {
  const [, name, job = wanted] = NAMED_JOB.exec(wanted) ?? []
  return { ...(name !== undefined && { name }), job }
}
