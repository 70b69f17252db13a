import { useMemo, useState } from 'react'
import { whenThere } from '#src/lib/page-changes.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { openSettings as openAppSettings } from '#src/navigation/settings-location.ts'
import { createServerGitHub } from '../repository-picker/server-github.ts'
import type { SettingsTab } from '../settings/project-settings-sections.tsx'

/** Each new number makes the dialog anew. */
type Opened = { readonly tab: SettingsTab; readonly n: number }

/** Which settings of the project are open, and whether somebody picks a repository. */
export function useWorkspaceSettings(serverId: string | undefined, viewerId: string | undefined) {
  const [isOpen, setOpen] = useState(false)
  const [opened, setOpened] = useState<Opened>()
  const [picker, setPicker] = useState<'link' | 'add'>()
  const ways = useSteady({
    openSettings(tab: SettingsTab = 'general') {
      setOpened(last => ({ tab, n: (last?.n ?? 0) + 1 }))
      setOpen(true)
    },
    openRepository() {
      ways.openSettings('environment')
      whenThere(
        () => document.querySelector<HTMLElement>('[data-repository-status]'),
        status => {
          status.scrollIntoView({ behavior: 'smooth', block: 'center' })
          status.focus({ preventScroll: true })
        },
      )
    },
    close: () => setOpen(false),
    pickRepository: (mode: 'link' | 'add') => setPicker(mode),
    closePicker: () => setPicker(undefined),
  })
  const github = useMemo(
    () =>
      serverId === undefined || viewerId === undefined
        ? undefined
        : createServerGitHub(serverId, viewerId, () => {
            ways.closePicker()
            openAppSettings('server-connections', 'server-github')
          }),
    [serverId, viewerId, ways],
  )
  return { isOpen, opened, picker, github, ...ways }
}
