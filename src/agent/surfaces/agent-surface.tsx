import { useMemo, useState } from 'react'
import { setDataAtPointer } from './data-pointer.ts'
import { drawSurface } from './draw-surface.tsx'
import type { SurfaceHost } from './surface-host.ts'
import { foldSurface, type SurfaceState } from './surface-state.ts'

type AgentSurfaceProps = SurfaceHost & {
  /** In their order; those that aren't valid are passed over. */
  readonly messages: readonly unknown[]
  /** Which surface to draw: the first that is made, unless it is given. */
  readonly surfaceId?: string
}

/** A small interface that a bot, or another part of the application, has described. */
export function AgentSurface({ messages, surfaceId, ...host }: AgentSurfaceProps) {
  const surface = useMemo(() => foldSurface(messages, surfaceId), [messages, surfaceId])
  return surface && <SurfaceView key={`${surface.id}:${surface.generation}`} surface={surface} host={host} />
}

type Edit = { readonly pointer: string; readonly value: unknown; readonly isPrivate: boolean }

function SurfaceView({ surface, host }: { readonly surface: SurfaceState; readonly host: SurfaceHost }) {
  const [edits, setEdits] = useState<readonly Edit[]>([])
  const data = useMemo(
    () =>
      edits.reduce(
        (edited, { pointer, value }) => setDataAtPointer(edited, pointer, value, 'store-null'),
        surface.data,
      ),
    [edits, surface.data],
  )
  const shareable = useMemo(
    () =>
      edits
        .filter(({ isPrivate }) => isPrivate)
        .reduce((shown, { pointer }) => setDataAtPointer(shown, pointer, null), data),
    [edits, data],
  )
  const edit = (pointer: string, value: unknown, { isPrivate } = { isPrivate: false }) => {
    host.onEdit?.(pointer)
    // Only the last of several edits of one place counts.
    setEdits(last => [...(last.at(-1)?.pointer === pointer ? last.slice(0, -1) : last), { pointer, value, isPrivate }])
  }
  return <div data-catalog-surface={surface.id}>{drawSurface({ surface, data, shareable, host, edit })}</div>
}
