import { expect, test } from 'vitest'
import { relayExchangeResult } from './relay-exchange-result.ts'
import { RELAY_FAILED } from './relay-texts.ts'

const pair = {
  type: 'candidate-pair',
  id: 'pair',
  state: 'succeeded',
  localCandidateId: 'own',
  remoteCandidateId: 'other',
  bytesSent: 900,
  bytesReceived: 901,
}
const channel = { bytesSent: 256, bytesReceived: 256, messagesSent: 1, messagesReceived: 1 }
const statistics = {
  transport: { type: 'transport', id: 'transport', selectedCandidatePairId: 'pair' },
  pair,
  own: { type: 'local-candidate', id: 'own', candidateType: 'relay' },
  other: { type: 'remote-candidate', id: 'other', candidateType: 'relay' },
  channel: { type: 'data-channel', id: 'channel', state: 'open', ...channel },
}
const resultOf = (changes: object) => relayExchangeResult(Object.values({ ...statistics, ...changes }))

test('one message each way through the relay is proof, also when each direction has a pair of its own', () => {
  const proof = { sentBytes: 256, receivedBytes: 256 }
  expect(resultOf({})).toEqual(proof)
  const back = { ...pair, id: 'back', state: 'waiting', bytesSent: 0 }
  expect(resultOf({ back, pair: { ...pair, bytesReceived: 0 } })).toEqual(proof)
})

test.each([
  ['no pair is selected', { transport: { type: 'transport' } }],
  ['two transports have one', { second: { ...statistics.transport, id: 'second' } }],
  ['the pair is still tried', { pair: { ...pair, state: 'in-progress' } }],
  ['one end is not the relay', { other: { ...statistics.other, candidateType: 'srflx' } }],
  ['nothing came back', { pair: { ...pair, bytesReceived: 0 } }],
  ['a message is missing', { channel: { ...statistics.channel, messagesReceived: 0 } }],
  ['there is another channel', { more: { ...statistics.channel, id: 'more' } }],
])('while %s, there is none', (_, changes) => {
  expect(resultOf(changes)).toBeUndefined()
})

test.each([65_537, -1, 1.5, undefined])('%s carried bytes end the check', bytesSent => {
  expect(() => resultOf({ pair: { ...pair, bytesSent } })).toThrow(RELAY_FAILED)
})
