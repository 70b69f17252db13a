import { agentLayer } from '#kit/core/state/agent-changes.ts'
import type { AgentRecord } from '../components/component-record.ts'
import { screenAgent } from './screen-agent.ts'

/** The parts of the infrastructure designer in which a bot works; on a long screen they would be left out. */
const AREAS =
  '.infra-resource-actions, .infrastructure-records, .infra-resource-design, .infra-runtime-explorer, [data-infrastructure-views]'
const CONTROLS = ['button', 'input', 'textarea', '[role="combobox"]', '[role="tablist"]']
const KINDS = [
  'textarea',
  'input',
  'table-structure',
  'runtime-activity',
  'runtime-overview',
  'runtime-releases',
  'queue-status',
  'key-values',
  'resource-records',
  'resource-design',
  'infrastructure-views',
]

export async function designerRecords(isOnScreen: (record: AgentRecord) => boolean): Promise<readonly AgentRecord[]> {
  const areas = [...document.querySelectorAll(AREAS)]
  if (areas.length === 0) return []
  const controls = areas.flatMap(area => [...area.querySelectorAll(CONTROLS.join())])
  const names = new Set(controls.map(nameOf).filter(Boolean))
  const found: AgentRecord[] = []
  for (const input of [...Array.from(names, text => ({ text })), ...KINDS.map(kind => ({ kind }))]) {
    const result = await screenAgent.query(input)
    if (!('error' in result)) found.push(...result)
  }
  return found.filter(
    record =>
      isOnScreen(record) &&
      agentLayer.refElements?.(record.ref).some(element => areas.some(area => area.contains(element))),
  )
}

function nameOf(control: Element): string {
  const labels = control.getAttribute('aria-labelledby')?.split(/\s+/) ?? []
  const texts = labels.map(id => document.getElementById(id)?.textContent ?? '')
  return (control.getAttribute('aria-label') || texts.join(' ') || control.textContent).trim()
}
