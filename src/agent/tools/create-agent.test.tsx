import { afterEach, expect, test } from 'vitest'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { createAgent } from './create-agent.ts'
import { registerTools } from './register-tools.ts'

const set = (ref: string, value: string) => ({ ref, action: 'setValue', args: [value] })
const values = () => Array.from(document.querySelectorAll('input'), ({ value }) => value)

test('acts run one after the other, and one that is called off answers at once', async () => {
  const cancel = new AbortController()
  render(
    <>
      <InputRoot aria-label="First" />
      <InputRoot aria-label="Second" />
      <ButtonRoot onClick={() => cancel.abort()}>Stop</ButtonRoot>
    </>,
  )
  const agent = createAgent()
  const stopped = agent.act(
    { steps: [set('First', 'a'), { ref: 'Stop', action: 'press' }, set('First', 'b'), set('Second', 'b')] },
    { signal: cancel.signal },
  )
  const next = agent.act({ steps: [{ ref: 'First', action: 'expect', args: ['a'] }, set('Second', 'c')] })
  const answer = { ok: false, steps: [], appeared: [], values: {} }
  expect(await stopped).toEqual({ ...answer, error: { step: 0, message: 'setValue on First was cancelled.' } })
  expect(await next).toMatchObject({ ok: true })
  expect(values()).toEqual(['a', 'c'])

  const late = agent.act({ steps: [set('First', 'd')] }, { signal: cancel.signal })
  expect(await late).toMatchObject({ ok: false })
  expect(values()).toEqual(['a', 'c'])
})

type Tool = { readonly name: string; readonly execute: (input: unknown, options?: object) => Promise<unknown> }

afterEach(() => {
  Reflect.deleteProperty(document, 'modelContext')
})

test('offers its tools to the browser, whose steps somebody decides', async () => {
  const tools = new Map<string, Tool>()
  const registerTool = (tool: Tool, { signal }: { signal: AbortSignal }) => {
    tools.set(tool.name, tool)
    signal.addEventListener('abort', () => tools.delete(tool.name))
  }
  Object.defineProperty(document, 'modelContext', { configurable: true, value: { registerTool } })
  render(
    <>
      <InputRoot aria-label="Open" />
      <InputRoot aria-label="Locked" />
    </>,
  )
  const agent = createAgent()
  expect(() => registerTools(agent, {} as never)).toThrow('registerTools needs an `allow` that decides each step.')
  const unregister = registerTools(agent, { allow: ({ label }) => label === 'Open' })
  expect([...tools.keys()]).toEqual(['act', 'query', 'snapshot'])

  const call = (name: string, input: unknown) => tools.get(name)?.execute(input, {})
  expect(await call('act', { steps: [set('Open', 'a'), set('Locked', 'b')] })).toMatchObject({
    ok: false,
    error: { step: 1, message: expect.stringMatching(/^The app refused setValue on c\d+\./) },
  })
  expect(values()).toEqual(['a', ''])
  expect(await call('query', 'anything')).toEqual({
    error: 'query takes text, within, kind or closed. snapshot lists what is on the page.',
  })
  expect(await call('snapshot', {})).toMatchObject({ 0: { label: 'Open', value: 'a' } })
  unregister()
  expect(tools.size).toBe(0)
})
