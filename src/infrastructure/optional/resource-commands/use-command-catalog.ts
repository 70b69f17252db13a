import { useEffect, useEffectEvent, useState } from 'react'
import { createLatest } from '#src/lib/latest.ts'
import type { CommandCatalog, ResourceCommandsGateway } from '../../views/runtime/resource-commands.ts'
import { classifyCommandError, type CommandFailure } from './classify-command-error.ts'

/** How far the gateway's pages are apart. */
const PAGE = 5

type CatalogState = {
  readonly loading: boolean
  readonly error?: CommandFailure
  readonly catalog?: CommandCatalog
  /** The command that is shown. */
  readonly selected?: string
  /** What the last page that came was asked with. */
  readonly applied: string
  readonly offset: number
}

export type CommandCatalogPages = ReturnType<typeof useCommandCatalog>

/** The commands of a resource, page by page. Only the latest page that was asked for is shown. */
export function useCommandCatalog(nodeId: string, gateway: ResourceCommandsGateway) {
  const [state, setState] = useState<CatalogState>({ loading: true, applied: '', offset: 0 })
  const [beginReading] = useState(createLatest)

  const read = async (search: string, offset: number) => {
    const isLatest = beginReading()
    const settle = (change: Partial<CatalogState>) => {
      if (isLatest()) setState(last => ({ ...last, loading: false, ...change }))
    }
    try {
      const catalog = await gateway.list(nodeId, search, offset)
      if (catalog.nodeId !== nodeId) throw new Error('These are the commands of another resource.')
      settle({ catalog, applied: search, offset, selected: catalog.operations[0]?.id })
    } catch (error) {
      settle({ error: classifyCommandError(error, 'load') })
    }
  }

  const readFirst = useEffectEvent(() => void read('', 0))
  useEffect(() => readFirst(), [])

  const load = (search: string, offset: number) => {
    setState(last => ({ loading: true, applied: last.applied, offset: last.offset }))
    return read(search, offset)
  }

  const { applied, offset, catalog } = state
  const nextOffset = catalog?.nextOffset ?? null
  return {
    ...state,
    search: (text: string) => load(text, 0),
    retry: () => load(applied, offset),
    loadPrevious: offset > 0 ? () => load(applied, Math.max(0, offset - PAGE)) : undefined,
    loadNext: nextOffset === null ? undefined : () => load(applied, nextOffset),
    select: (selected: string | undefined) => setState(last => ({ ...last, selected })),
  }
}
