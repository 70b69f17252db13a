import { useEffect, useRef, useState } from 'react'
import { file } from '#modules/file/contract.ts'
import type { File } from '#modules/file/data.ts'
import { backendUrl, callContract, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { saveFile } from '#src/conversation/files/download-link.tsx'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import { workspacePath } from '../workspace-path.ts'

/** A longer text is cut here, and not coloured either. */
export const highlightLimit = 204_800

export type ComputerFile = { readonly path: string; readonly size: number }
export type ReadText = { readonly text: string; readonly isCut: boolean }

/** What a bot keeps in its place. An answer that comes late, or after a newer question, is dropped. */
export function useComputerFiles(placeId: string | undefined) {
  const { client } = useModulesConnection()
  const [files, setFiles] = useState<readonly ComputerFile[]>()
  const known = useRef<readonly File[]>([])
  const asked = useRef({ isOpen: false, lists: 0, reads: 0, downloads: 0 })
  useEffect(() => {
    const { current } = asked
    current.isOpen = true
    return () => {
      current.isOpen = false
    }
  }, [])

  /** Tells whether the question that begins here is still the newest of its kind. */
  const ask = (kind: 'lists' | 'reads' | 'downloads') => {
    const { current } = asked
    const turn = ++current[kind]
    return () => current.isOpen && current[kind] === turn
  }
  const list = async (place: string) => (known.current = await callContract(client, file, 'list', { placeId: place }))
  const find = async (place: string, path: string) => {
    const all = known.current.length > 0 ? known.current : await list(place)
    const found = all.find(({ id, name }) => [workspacePath(name), name, id].includes(path))
    if (!found) throw new Error("That file isn't available.")
    return found
  }

  const load = async () => {
    const isCurrent = ask('lists')
    if (!placeId) return
    setFiles(undefined)
    const found = await toastFailure(
      list(placeId).catch((error: unknown) => {
        if (isCurrent()) throw error
        return undefined
      }),
    )
    if (found && isCurrent()) setFiles(found.map(({ name, size }) => ({ path: workspacePath(name), size })))
  }
  // They may be asked for before it is known where they lie.
  useDepsEffect([placeId], () => {
    if (asked.current.lists > 0) void load()
  })

  return {
    files,
    load,
    async read(path: string): Promise<ReadText> {
      const isCurrent = ask('reads')
      const check = () => {
        if (!placeId || !isCurrent()) throw new Error('That computer is no longer open')
        return placeId
      }
      const { id } = await find(check(), path)
      let text = ''
      let offset: number | undefined = 0
      while (offset !== undefined && text.length < highlightLimit) {
        const place = check()
        const slice: { readonly text: string; readonly next?: number | undefined } = await callContract(
          client,
          file,
          'read',
          { placeId: place, id, ...(offset > 0 && { offset }) },
        )
        text += slice.text
        offset = slice.next
      }
      check()
      return { text: text.slice(0, highlightLimit), isCut: offset !== undefined || text.length > highlightLimit }
    },
    async download(path: string) {
      if (!placeId) return
      const isCurrent = ask('downloads')
      const save = async () => {
        const { id, name } = await find(placeId, path)
        const link = await callContract(client, file, 'link', { placeId, id })
        if (isCurrent()) await saveFile(backendUrl(link.path), name)
      }
      await toastFailure(
        save().catch((error: unknown) => {
          if (isCurrent()) throw error
        }),
      )
    },
  }
}
