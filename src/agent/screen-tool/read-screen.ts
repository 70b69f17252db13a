import { agentLayer } from '#kit/core/state/agent-changes.ts'
import { DIALOG } from '#src/lib/wait-here.ts'
import type { AgentRecord } from '../components/component-record.ts'
import { readPage } from '../components/read-page.ts'
import { isUsable } from '../components/visibility.ts'
import { waitForFrames } from '../finding/agent-page.ts'
import type { QueryInput, QueryResult } from '../snapshot/query-page.ts'
import { designerRecords } from './designer-records.ts'
import { screenAgent } from './screen-agent.ts'

/** What the person sees, as a list of controls: all of it, or what the bot asks for. Open dialogs come first. */
export async function readScreen(given: Readonly<Record<string, unknown>>): Promise<QueryResult> {
  await waitForFrames()
  const input = readInput(given)
  const isWhole = Object.keys(input).length === 0
  const result = isWhole ? screenAgent.snapshot() : await screenAgent.query(input)
  if ('error' in result) return result
  const { text, within, kind, closed = false } = input
  const records = result.filter(record => isOnScreen(record) || (closed && record.offPage === true))
  if (within !== undefined || closed || (kind !== undefined && kind !== 'dialog')) return records
  const first = [...openDialogs(text), ...(isWhole ? await designerRecords(isOnScreen) : [])]
  const unique = new Map(first.map(record => [record.ref, record]))
  return [...unique.values(), ...records.filter(({ ref }) => !unique.has(ref))]
}

function readInput({ text, within, kind, closed, from }: Readonly<Record<string, unknown>>): QueryInput {
  const filled = (name: string, value: unknown) => (typeof value === 'string' && value ? { [name]: value } : {})
  return {
    ...filled('text', text),
    ...filled('within', within),
    ...filled('kind', kind),
    ...(closed === true && { closed }),
    ...(typeof from === 'number' && Number.isInteger(from) && from > 0 && { from }),
  }
}

/** Notes about the list aren't on the screen, but belong to it. */
export const isOnScreen = ({ ref, component }: AgentRecord): boolean =>
  component === 'more' || component === 'closed' || elementsOf(ref).some(isSeen)

const elementsOf = (ref: string) => agentLayer.refElements?.(ref) ?? []
const isSeen = (element: Element) => isUsable(element) && element.checkVisibility({ opacityProperty: true })

/** The open dialogs with what is in their fields, of which a bot may want to know before it goes on. */
function openDialogs(text?: string): readonly AgentRecord[] {
  const records = screenAgent.snapshot()
  return readPage(() => {
    const fields = records.filter(
      ({ ref, component, value }) =>
        (component === 'input' || component === 'textarea') && value && elementsOf(ref).some(isSeen),
    )
    return records
      .filter(record => record.component === 'dialog' && record.open === true && isOnScreen(record))
      .filter(record => text === undefined || record.text?.some(line => holds(line, text)))
      .map(dialog => {
        const [content] = elementsOf(dialog.ref).filter(element => element.matches(DIALOG))
        const own = fields.filter(({ ref }) => elementsOf(ref)[0]?.closest(DIALOG) === content)
        return { ...dialog, fields: own.map(({ ref, label, value }) => ({ ref, label, value })) }
      })
  })
}

const holds = (line: string, text: string) => line.toLocaleLowerCase().includes(text.toLocaleLowerCase())
