import { testContract } from '../testing/test-contract.ts'
import { model } from './contract.ts'

const step = (id: string) => ({ placeId: 'p', step: 'write', model: id })
const key = (length: number) => ({ placeId: 'p', provider: 'anthropic', key: ` ${'k'.repeat(length)} ` })

testContract(model, {
  setStep: { takes: [step('openai/gpt-5.4:free')], refuses: [step('gpt-5'), step('openai/gpt/5')] },
  set: { takes: [key(500)], refuses: [key(501), key(0)] },
})
