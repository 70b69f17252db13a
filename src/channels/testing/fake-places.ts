import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { type Input, placesInMemory } from './places-in-memory.ts'

export { ME } from './places-in-memory.ts'

export type FakePlaces = ReturnType<typeof fakePlaces>

/** Places for a test. `backend` goes to `FakeModules`; its `answers` can be changed at any time. */
export function fakePlaces() {
  const places = placesInMemory((topic, event, payload) => backend.publish(topic, event, payload))
  const backend = fakeBackend(places.answers)
  return {
    ...places,
    backend,
    /** How often a command was called, and with what. */
    calls: (name: string) => backend.inputs().filter((_, index) => backend.called()[index] === name) as Input[],
  }
}
