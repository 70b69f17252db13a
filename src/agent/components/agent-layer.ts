import { adoptEarlierInstances, instanceHooks } from '#kit/core/declaring/instance-hooks.ts'
import { agentLayer } from '#kit/core/state/agent-changes.ts'
import { noteCancel, noteChange, noteCommit, watchAgentChanges } from './change-events.ts'
import { mounted } from './list-shown.ts'
import { agentRegistry } from './registry.ts'

/**
 * Lets the kit's components tell agents of themselves, from the first call on. Until then a page pays nothing for it, and
 * `watchChanges` hears nothing.
 */
export function startAgentLayer() {
  if (instanceHooks.add || typeof document === 'undefined') return
  instanceHooks.add = instance => agentRegistry.add(instance)
  instanceHooks.change = noteChange
  instanceHooks.commit = noteCommit
  instanceHooks.cancel = noteCancel
  agentLayer.subscribeAgentChanges = watchAgentChanges
  agentLayer.refElements = ref => {
    const entry = agentRegistry.get(ref)
    return (entry && mounted(entry)?.parts.map(({ el }) => el)) ?? []
  }
  agentLayer.instanceOf = ref => agentRegistry.get(ref)?.instance.deref()
  adoptEarlierInstances()
}
