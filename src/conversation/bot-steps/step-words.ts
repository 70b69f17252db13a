import { builtInToolLabels, legacyChatVerbs, type ToolWords } from './built-in-tool-labels.ts'
import { toolLabel } from './tool-labels.ts'

/** How a step with a tool is told. */
export function stepWords(tool: string): ToolWords {
  const label = toolLabel(tool)
  if (label) return [label.did, label.doing]
  const name = tool.replaceAll('_', ' ')
  return (Object.hasOwn(builtInToolLabels, tool) && builtInToolLabels[tool]) || [`Used ${name}`, `Using ${name}`]
}

/** How a step of the former `app_do` tool is told, by its argument: a verb and what it was about. */
export function legacyVerbLabel(argument: string, inProgress: boolean): string {
  const [verb = '', ...rest] = argument.split(' ')
  const known = Object.hasOwn(legacyChatVerbs, verb) ? legacyChatVerbs[verb] : undefined
  const words = known ? known[inProgress ? 1 : 0] : unknownVerb(verb)
  const object = rest.join(' ').replace(/^#/, '') || 'a channel'
  return words.replace('{}', () => object).replace('#a channel', 'a channel')
}

/** `channels.archiveAll` as "Archive all (channels)". */
function unknownVerb(verb: string): string {
  const [module = '', command = ''] = verb.split('.')
  const words = command.replace(/[A-Z]/g, ' $&').toLowerCase()
  return `${words.charAt(0).toUpperCase()}${words.slice(1)} (${module})`
}
