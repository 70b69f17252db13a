import { useMemo } from 'react'

type Named = { readonly id: string; readonly name: string }

/** Everybody who takes part in a project, and their names. */
export const usePeopleAndBots = (people: readonly Named[], bots: readonly Named[]) =>
  useMemo(() => {
    const all = [
      ...people.map(({ id, name }) => ({ id, name, kind: 'person' }) as const),
      ...bots.map(({ id, name }) => ({ id, name, kind: 'bot' }) as const),
    ]
    const names = new Map(all.map(({ id, name }) => [id, name]))
    return { all, whoIs: (id: string) => names.get(id) }
  }, [people, bots])
