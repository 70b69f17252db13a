import { expect, test } from 'vitest'
import { toConnectorName } from '../connector-name.ts'
import { checkCustomConnector, uniqueConnectorName } from './check-connector.ts'

test.each([
  ['Hugging Face 2', 'huggingFace2'],
  ['my-tool 2', 'myTool2'],
  ['2fa tool', 'c2faTool'],
  ['---', ''],
])('%s is stored as %s', (typed, stored) => expect(toConnectorName(typed)).toBe(stored))

test.each([
  ['Linear', [], 'Linear'],
  ['Linear', ['linear'], 'Linear 2'],
  ['Linear', ['linear', 'linear2'], 'Linear 3'],
  ['2fa Tool', ['c2faTool'], '2fa Tool 2'],
  ['  ', [], 'Connector'],
  ['Приливы', ['connector'], 'Connector 2'],
  ['T'.repeat(50), [], 'T'.repeat(36)],
])('%s beside %j is added as %s', (title, names, unique) =>
  expect(
    uniqueConnectorName(
      title,
      names.map(name => ({ name })),
    ),
  ).toBe(unique),
)

test.each([
  [{ name: ' ' }, 'Give the connector a name.'],
  [{ url: 'http://a.example.com' }, 'The server link starts with https://.'],
  [{ url: 'https://a.example.com/a b' }, 'The server link starts with https://.'],
  [{ name: 'hugging face' }, 'There’s already a connector named hugging face.'],
])('%j is refused', (typed, problem) => {
  const good = { name: 'Docs', url: 'https://a.example.com', token: '' }
  expect(checkCustomConnector({ ...good, ...typed }, [{ name: 'huggingFace' }])).toEqual({ problem })
})
