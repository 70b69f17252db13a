/** Everybody signs in with their address `<name>@tidepool.example` and this password. */
export const SAMPLE_PASSWORD = 'harborloom'

export type Name = 'mara' | 'jonas' | 'priya' | 'tom' | 'lucia'

type SamplePerson = {
  readonly displayName: string
  readonly status?: 'online' | 'idle' | 'dnd'
  readonly customStatus?: string
}

/** The team of a small company that makes an app for people who walk along the shore. Mara also runs the service. */
export const people: Readonly<Record<Name, SamplePerson>> = {
  mara: { displayName: 'Mara Lindqvist' },
  jonas: { displayName: 'Jonas Weber', customStatus: 'Chasing the sync bug' },
  priya: { displayName: 'Priya Nair' },
  tom: { displayName: 'Tom Okafor', status: 'idle', customStatus: 'Back at two' },
  lucia: { displayName: 'Lucia Ferrer' },
}
