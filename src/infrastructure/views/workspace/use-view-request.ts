import { useEffect, useRef, useSyncExternalStore } from 'react'
import { errorText } from '#src/lib/error-text.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import type { ViewsRecord } from '../format/views-record.ts'
import type { GeneratedView, ViewsOperations } from '../runtime/views-gateway.ts'
import type { ViewRequestDraft, ViewRequestDrafts } from './view-request-drafts.ts'

export type ViewRequestProps = {
  readonly selected?: string
  /** Of the saved views. */
  readonly revision: number
  readonly generate: NonNullable<ViewsOperations['onGenerate']>
  readonly save: ViewsOperations['onSave']
  readonly onSaved: (viewId: string, saved: ViewsRecord) => void
  readonly drafts: ViewRequestDrafts
  readonly draftKey: string
  /** Makes the resource's own view and saves it, without asking. */
  readonly automatic?: boolean
}

/** One request for a view. Its draft outlives the panel, so that closing it loses nothing. */
export function useViewRequest(props: ViewRequestProps) {
  const { selected, revision, generate, save, onSaved, drafts, draftKey, automatic = false } = props
  const stored = useSyncExternalStore(drafts.subscribe, () => drafts.get(draftKey))
  const initial: ViewRequestDraft = { nodeIds: selected ? [selected] : [], instructions: '', busy: false }
  const draft = stored ?? initial
  const change = (changes: Partial<ViewRequestDraft>) => drafts.change(draftKey, initial, changes)

  const isRunning = useRef(false)
  const isAttached = useRef(true)
  useEffect(() => {
    isAttached.current = true
    return () => {
      isAttached.current = false
    }
  }, [])

  /** Says what went wrong in the draft, also to whoever opens it later. */
  const run = async (work: () => Promise<void>, otherwise: string) => {
    if (isRunning.current || drafts.get(draftKey)?.busy) return
    isRunning.current = true
    change({ busy: true, error: undefined })
    try {
      await work()
    } catch (error) {
      change({ error: errorText(error, otherwise) })
      throw error
    } finally {
      isRunning.current = false
      if (drafts.get(draftKey)) change({ busy: false })
    }
  }

  const keep = async ({ view, revision: madeAt }: GeneratedView, byAgent: boolean) => {
    const saved = await save(view, madeAt, byAgent)
    if (isAttached.current) onSaved(view.id, saved)
    drafts.clear(draftKey)
  }

  const generateView = (nodeIds = draft.nodeIds, instructions = draft.instructions) =>
    run(async () => {
      const earlier = automatic ? drafts.get(draftKey)?.generated : undefined
      const generated =
        earlier?.revision === revision ? earlier : await generate(nodeIds, instructions, revision, automatic)
      change({ generated, editing: false })
      if (automatic) await keep(generated, false)
    }, 'Couldn’t generate this view. Your saved views are unchanged.').catch(() => undefined)

  const saveView = async (byAgent: boolean) => {
    const { generated } = draft
    if (!generated) return
    try {
      await run(() => keep(generated, byAgent), 'Couldn’t save this view. Your draft is kept.')
    } catch (error) {
      // A person reads it in the panel.
      if (byAgent) throw error
    }
  }

  useMountEffect(() => {
    if (automatic && selected && !stored?.busy && !stored?.error) void generateView([selected], '')
  })

  return { draft, change, generateView, saveView }
}
