import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { instanceHooks } from '#kit/core/declaring/instance-hooks.ts'
import { startAgentLayer } from './agent-layer.ts'

const names = Array.from({ length: 1000 }, (_, index) => `Button ${index}`)

startAgentLayer()
const { add } = instanceHooks

async function mount() {
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  flushSync(() => root.render(names.map(name => <ButtonRoot key={name}>{name}</ButtonRoot>)))
  flushSync(() => root.unmount())
  host.remove()
  // Components are cleared away at the end of a turn.
  await Promise.resolve()
}

function mountWith(hook: typeof add) {
  instanceHooks.add = hook
  return mount()
}

for (let round = 0; round < 30; round++) await mountWith(round % 2 ? add : undefined)

export const benches = [
  {
    name: 'mounting 1,000 buttons that agents will know',
    atMost: 1.15,
    run: () => mountWith(add),
    baseline: () => mountWith(undefined),
  },
]
