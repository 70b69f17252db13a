import { afterEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { agentLayer, type AgentChange, type AgentChangeListener } from './agent-changes.ts'
import { componentElement, watchChanges } from './watch-changes.ts'

afterEach(() => {
  delete agentLayer.subscribeAgentChanges
  delete agentLayer.refElements
})

test('watches the components in one region of the page', () => {
  const { host } = render(
    <>
      <section>
        <p>
          <b />
        </p>
        <i />
      </section>
      <aside />
    </>,
  )
  const [section, p, b, i, aside] = host.querySelectorAll<HTMLElement>('*')
  const change: AgentChange = {
    ref: 'c1',
    component: 'slider',
    id: 'a',
    key: 'value',
    value: 2,
    previous: 1,
    reason: 'drag',
    source: 'mouse',
  }
  const stop = vi.fn()
  let tell: AgentChangeListener = () => {}
  agentLayer.subscribeAgentChanges = listener => {
    tell = listener
    return stop
  }
  const listener = vi.fn()
  let region: HTMLElement | undefined
  const end = watchChanges(listener, { within: () => region })
  tell(change, [{ el: b }])
  region = section
  tell(change, [{ el: aside }])
  expect(listener).not.toHaveBeenCalled()
  tell(change, [{ el: aside }, { el: b }])
  expect(listener).toHaveBeenCalledExactlyOnceWith(change)
  end()
  expect(stop).toHaveBeenCalledOnce()

  agentLayer.refElements = () => [b, p, i].flatMap(element => element ?? [])
  expect(componentElement('c1')).toBe(p)
})
