import { useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { callContract, message } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { createLatest } from '#src/lib/latest.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import type { CatchUpBullet, CatchUpSource } from './catch-up.ts'

/** What the person alone sees of a place in short. It is being made as long as there is no text. */
export type ShownCatchUp = { readonly text: string | null; readonly bullets: readonly CatchUpBullet[] }

/** A message that a catch-up leads to. */
export type FoundSource = Pick<CatchUpSource, 'id' | 'channel_id' | 'created_at' | 'room' | 'parent_id'>

/** The same notice for all of them, so that they replace one another. */
export const toastNoSource = (): string =>
  defaultToaster.error({ id: 'catchup-source-unavailable', title: 'Source unavailable' })

/** Shows one catch-up at a time, as long as the person stays where it was asked for. `where` names that. */
export function useCatchUp(where: string, isCurrent: () => boolean) {
  const { client } = useModulesConnection()
  const [shown, setShown] = useState<ShownCatchUp>()
  /** What may still show a result: replaced by the next request, and gone with the place. */
  const [beginRun] = useState(createLatest)
  const [beginOpening] = useState(createLatest)

  const drop = () => {
    beginRun()
    beginOpening()
    setShown(undefined)
  }
  useDepsEffect([where], () => drop)

  const run = async (build: () => Promise<ShownCatchUp>) => {
    const isLatest = beginRun()
    setShown({ text: null, bullets: [] })
    try {
      const built = await build()
      if (isLatest() && isCurrent()) setShown(built)
    } catch (error) {
      if (!isLatest()) return
      setShown(undefined)
      throw error
    }
  }

  /** Finds the message of a source. Only the last one that was asked for opens. */
  const openSource = async (wanted: CatchUpSource, open: (found: FoundSource) => void) => {
    if (!shown?.bullets.some(({ sources }) => sources.includes(wanted)) || !isCurrent()) return
    const isLatest = beginOpening()
    const { id, channel_id, created_at, room, parent_id } = wanted
    const placeId = toPlaceId(channel_id, room)
    const isThere = await callContract(client, message, 'get', { id, placeId }).then(
      () => true,
      () => false,
    )
    if (!isLatest()) return
    if (isThere) open({ id, channel_id, created_at, room, parent_id })
    else toastNoSource()
  }
  return { shown, drop, run, openSource }
}
