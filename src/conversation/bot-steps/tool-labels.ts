import { ask } from '#modules/ask/contract.ts'
import { backgroundMessage } from '#modules/background-message/contract.ts'
import { binding } from '#modules/binding/contract.ts'
import { botChat } from '#modules/bot-chat/contract.ts'
import { card } from '#modules/card/contract.ts'
import { change } from '#modules/change/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { computer } from '#modules/computer/contract.ts'
import { connector } from '#modules/connector/contract.ts'
import { environment } from '#modules/environment/contract.ts'
import { file } from '#modules/file/contract.ts'
import { gitHost } from '#modules/git-host/contract.ts'
import { health } from '#modules/health/contract.ts'
import { infrastructure } from '#modules/infrastructure/contract.ts'
import { instructions } from '#modules/instructions/contract.ts'
import { memory } from '#modules/memory/contract.ts'
import { message } from '#modules/message/contract.ts'
import { mirror } from '#modules/mirror/contract.ts'
import { model } from '#modules/model/contract.ts'
import { output } from '#modules/output/contract.ts'
import { project } from '#modules/project/contract.ts'
import { pullRequest } from '#modules/pull-request/contract.ts'
import { review } from '#modules/review/contract.ts'
import { scratchpad } from '#modules/scratchpad/contract.ts'
import { screen } from '#modules/screen/contract.ts'
import { thread } from '#modules/thread/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { web } from '#modules/web/contract.ts'
import type { Contract } from '#core/contract.ts'

type ToolLabel = {
  /** What a finished call did. */
  readonly did: string
  readonly doing: string
}

/** The modules whose commands bots call as tools. */
const offered: readonly Contract[] = [
  ask,
  backgroundMessage,
  binding,
  botChat,
  card,
  change,
  channel,
  computer,
  connector,
  environment,
  file,
  gitHost,
  health,
  infrastructure,
  instructions,
  memory,
  message,
  mirror,
  model,
  output,
  project,
  pullRequest,
  review,
  scratchpad,
  screen,
  thread,
  trigger,
  web,
]

/** The words for each command, by `<module>.<command>`. */
export const toolLabels: ReadonlyMap<string, ToolLabel> = new Map(offered.flatMap(labelsOf))

export const toolLabel = (tool: string): ToolLabel | undefined => toolLabels.get(tool)

function labelsOf({ name, commands }: Contract): [string, ToolLabel][] {
  return Object.entries(commands).flatMap(([command, { tool }]) => {
    if (!tool || 'reason' in tool || !tool.did) return []
    return [[`${name}.${command}`, { did: tool.did, doing: tool.doing ?? 'Working' }]]
  })
}
