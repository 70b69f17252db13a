import { useState } from 'react'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { openWebLink } from '#src/lib/outside-link.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type Problem = { readonly title: string; readonly detail: string }

/** Opens what was made in a project in a window of its own. */
export function useOpenOutput() {
  const { views } = useRecords(outputRecords)
  const [openingId, setOpeningId] = useState<string>()
  const [problem, setProblem] = useState<Problem>()

  const addressOf = async ({ projectId, id, kind, url }: Output): Promise<string | undefined> => {
    if (kind === 'link' && url) return url
    const link = views.link({ projectId, id })
    await link.refresh()
    const { status, data } = link.getSnapshot()
    const path = status === 'ready' ? data?.path : undefined
    return path?.startsWith('/') ? backendUrl(path) : path
  }
  const open = async (output: Output) => {
    setOpeningId(output.id)
    setProblem(undefined)
    const isOpen = openWebLink(await addressOf(output))
    setOpeningId(undefined)
    if (isOpen) return
    setProblem({ title: `Couldn’t open ${output.title}`, detail: 'Check your connection, then try again.' })
  }
  return { openingId, problem, open }
}
