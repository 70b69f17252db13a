import { beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { Doc } from 'yjs'
import { addProject } from '../../../local-backend/places/projects.ts'
import { startTestBackend } from '../../../local-backend/testing/test-backend.ts'
import { contentOf, normalMarkdown, seedMarkdown, toMarkdown, writeContent } from '#src/lib/markdown-document.ts'
import { type LiveDocConnection, openLiveDocConnection } from './live-doc-connection.ts'
import { liveDocLocalCopy } from './live-doc-local-copy.ts'

const { url, signUp, change } = await startTestBackend()
const ann = await signUp('ann')
change(context =>
  addProject(context, {
    id: 'p-1',
    name: 'Pier',
    members: [{ id: ann.id, kind: 'person', rights: ['read', 'write'] }],
  }),
)

class SignedIn extends WebSocket {
  constructor(address: string) {
    super(address, { headers: { authorization: `Bearer ${ann.token}` } })
    this.on('error', () => {}) // as in a browser, where one may be closed before it has opened
  }
}
let room = 0
beforeEach(() => {
  room++
  vi.stubGlobal('WebSocket', SignedIn)
})

/** There is no service. */
class Unconnected extends EventTarget {
  static readonly OPEN = 1
  readonly readyState = 0
  close() {}
}

/** What windows of one person keep between them. */
function sharedStore() {
  const rows = new Map<string, { key: string; value: unknown; updatedAt: number }>()
  const listeners = new Set<() => void>()
  let clears = 0
  return {
    getMeta: async (key: string) => rows.get(key),
    setMeta: async (key: string, value: unknown) => void rows.set(key, { key, value, updatedAt: 0 }),
    subscribeClear: (listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    clearGeneration: () => clears,
    clear() {
      clears++
      rows.clear()
      for (const listener of listeners) listener()
    },
  }
}

function open(store = sharedStore()) {
  const connection = openLiveDocConnection({
    url: `${url.replace('http', 'ws')}/docs/${encodeURIComponent(`doc:p-1:o-${room}`)}`,
    docKey: `p-1:o-${room}`,
    persistence: store,
    initialUser: { id: ann.id, name: 'ann', color: '#0b6bcb' },
    initialCanWrite: true,
  })
  connection.connect()
  return connection
}
const textOf = ({ doc }: { readonly doc: Doc }) => doc.getXmlFragment('default').toJSON()
const caughtUp = (connection: LiveDocConnection) =>
  vi.waitFor(() => expect(connection.getSnapshot()).toMatchObject({ status: 'synced', caughtUp: true }))

test('two who fill an empty document at once end up with one copy, and see each other', async () => {
  const [one, two] = [open(), open()]
  await Promise.all([caughtUp(one), caughtUp(two)])
  expect(one.getSnapshot().seeded).toBe(false)
  seedMarkdown(one.doc, 'High *tide*')
  seedMarkdown(two.doc, 'High *tide*')
  writeContent(one.doc, contentOf('High *tide*\n\nAt noon'))
  const both = '<paragraph>High <italic>tide</italic></paragraph><paragraph>At noon</paragraph>'
  await vi.waitFor(() => expect([textOf(one), textOf(two)]).toEqual([both, both]))
  expect(one.getSnapshot().collaborators).toMatchObject([{ isSelf: true }, { isSelf: false, name: 'ann' }])
  await two.destroy()
  await vi.waitFor(() => expect(one.getSnapshot().collaborators).toHaveLength(1))
  await one.destroy()
})

test('what two windows wrote while the service was away is kept, and reaches it later', async () => {
  vi.stubGlobal('WebSocket', Unconnected)
  const store = sharedStore()
  const [one, two] = [open(store), open(store)]
  writeContent(one.doc, contentOf('From one'))
  writeContent(two.doc, contentOf('From two'))
  await one.destroy()
  await two.destroy()
  vi.stubGlobal('WebSocket', SignedIn)
  const [later, other] = [open(store), open()]
  await vi.waitFor(() => expect(textOf(other)).toMatch(/From (one|two).*From (one|two)/))
  await later.destroy()
  await other.destroy()
})

test('nothing is written back after the local data was cleared', async () => {
  vi.useFakeTimers()
  const store = sharedStore()
  const connection = open(store)
  const copy = liveDocLocalCopy(connection.doc, 'k', store)
  copy.scheduleSave()
  store.clear()
  await copy.dispose()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(await store.getMeta('yjs-doc:k')).toBeUndefined()
  vi.useRealTimers()
  await connection.destroy()
})

test.each([
  '| Day | Tide |\n| --- | ---- |\n| Mon | High |',
  '| Day        |\n| ---------- |\n| Mon<br>Tue |',
  '- [ ] Check the tide\n- [x] Pack',
  '![Pier](https://tide.example/pier.png)',
  '\\# 1 is missing',
  '1. Run\n   ```py\n   if a:\n     b()\n   ```\n2. Then\n\n   rest\n\n   more',
  '1. Write\n   ```md\n   1. Buy\n      a) milk\n   2. Sell\n   ```\n2. Then',
  '````md\n```js\na()\n```\n````\n\nAfter',
  '[計画](https://tide.example/a_b)は3\\~5日、最大7\\~8日',
  'これは**「重要」**です。**서울(초안)**을 *说明（**重点**）等*~~**“计划”**的~~',
  '请看[计划](https://tide.example/a_b)。~~旧**的**~~<strong>新的</strong>',
  '| 名前    |\n| ----- |\n| 山田　太郎 |',
  '# Low<br>tide\n\n- Mon<br><br>Tue\n- Wed',
  '　　今天开会。',
  '- 甲  \n  <u>乙</u>\n- 丙',
  '- ![Pier](https://tide.example/pier.png)\n- a\n  - &nbsp;\n  - b',
  '- [x] Pack\n  - [ ] ',
  '1. Pack\n2. ',
  '- a\n  1. ![Pier](https://tide.example/pier.png)',
])('%j stays what it is', text => expect(normalMarkdown(text)).toBe(text))

test.each([
  ['- a\n   ```\n   b\n   ```', '- a\n  ```\n  b\n  ```'],
  ['1. a\n    ```\n    b\n    ```', '1. a\n   ```\n   b\n   ```'],
  ['1. a\n     b\n\n   ```\n     c\n   ```', '1. a\nb\n   ```\n     c\n   ```'],
  [' 9. a\n10. b\n\n    ```\n    c\n    ```', '9. a\n10. b\n    ```\n    c\n    ```'],
  ['1. a\n    9. b\n   10. c\n2. d', '1. a\n   9. b\n   10. c\n2. d'],
  ['  1. a\n\t1. b', '1. a\n   1. b'],
  ['- > a\n- b', '-\n  > a\n- b'],
  ['[api]: done', '\\[api\\]: done'],
  ['Mon<br>\nTue', 'Mon  \nTue'],
  ['需要3~5天，最多7~8天', '需要3\\~5天，最多7\\~8天'],
])('nothing is lost, however it stands there: %j', (text, written) => {
  expect(normalMarkdown(text)).toBe(written)
  expect(normalMarkdown(written)).toBe(written)
})

test('a line of a list keeps the blank behind which somebody goes on while another changes', () => {
  const doc = new Doc()
  const item = (text: string) => ({
    type: 'listItem',
    content: [{ type: 'paragraph', content: [{ type: 'text', text }] }],
  })
  writeContent(doc, { type: 'doc', content: [{ type: 'bulletList', content: [item('Low'), item('High ')] }] })
  writeContent(doc, contentOf('- Lower\n- High'))
  expect(textOf({ doc })).toMatch(/>Lower<.*>High </)
})

test('cells from a spreadsheet get no row above them', () => {
  const { content } = contentOf('|     |     |\n| --- | --- |\n| Mon | 3.1 |')
  expect(content?.[0]?.content).toHaveLength(1)
})

test('a paragraph with too many marks to compare is plain, and a long list isn’t', () => {
  const [words, list] = ['**a** '.repeat(600).trim(), '- **a**\n'.repeat(600).trim()]
  expect(normalMarkdown(words)).toBe(words.replaceAll('*', '\\*'))
  expect(normalMarkdown(list)).toBe(list)
})

test('a long line of marks takes no minutes to read', () => {
  expect(contentOf('<'.repeat(100_000)).content).toHaveLength(1)
}, 10_000)

test.each(['paragraph', 'heading'])('a pasted address stays one in a %s', type => {
  const text = '见 https://tide.example/run_logs?a=1&b=2，需要3~5天，7~8天'
  const written = toMarkdown({ type: 'doc', content: [{ type, content: [{ type: 'text', text }] }] })
  expect(written).toContain('https://tide.example/run_logs?a=1&b=2，需要3\\~5天')
  expect(contentOf(written).content?.[0]?.content?.map(part => part.text)).toEqual([
    '见 ',
    'https://tide.example/run_logs?a=1&b=2',
    '，需要3~5天，7~8天',
  ])
})
