import { recordsSpec } from '#core/records-spec.ts'
import { binding } from './contract.ts'

const rereads = { events: ['attached', 'detached'], commands: ['attach', 'detach', 'promote'] } as const

export const bindingRecords = recordsSpec(binding, {
  records: {},
  commands: { attach: {}, detach: {}, promote: {} },
  views: { list: rereads, resolve: rereads },
})
