import { startForPeople } from './for-people.ts'

const backend = await startForPeople()

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void backend.stop().then(() => process.exit()))
}
