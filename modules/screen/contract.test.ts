import { testContract } from '../testing/test-contract.ts'
import { screen } from './contract.ts'

const finished = (length: number) => ({ id: 'w', callId: 'c', ok: true, result: 'r'.repeat(length) })

testContract(screen, {
  lead: { takes: [{ placeId: 'p', show: 's'.repeat(120) }], refuses: [{ placeId: 'p', show: 's'.repeat(121) }] },
  finish: { takes: [finished(60_000)], refuses: [finished(60_001)] },
})
