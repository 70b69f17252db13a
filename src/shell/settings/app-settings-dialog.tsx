import { useEffect, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import { getHost } from '#src/host/host.ts'
import { closeSettings, openSettings, type SettingsLocation } from '#src/navigation/settings-location.ts'
import { SettingsDialogFrame } from '#src/settings/dialog/settings-dialog-frame.tsx'
import { activeSettingsPage, serverSettingsPages, userSettingsPages } from '#src/settings/dialog/settings-pages.ts'
import { serverSettingsIndex, userSettingsIndex } from '#src/settings/search/settings-index.ts'
import { useWorkspace, type WorkspaceState } from '../workspace/workspace-state.ts'
import { preloadSettingsPages, serverPageBodies, userPageBodies } from './settings-page-bodies.ts'

/** Everything that a person may change about themselves and, while one is open, about a server. */
export function AppSettingsDialog(location: SettingsLocation) {
  const workspace = useWorkspace()
  return workspace && <SettingsDialog workspace={workspace} location={location} />
}

type SettingsDialogProps = { readonly workspace: WorkspaceState; readonly location: SettingsLocation }

function SettingsDialog({ workspace, location }: SettingsDialogProps) {
  const pages = usePages(workspace)
  const active = activeSettingsPage(pages, location.page)
  /** By the page that lists it. */
  const [picks, setPicks] = useState<Readonly<Record<string, string | undefined>>>({})
  const picked = picks[active]
  useEffect(preloadSettingsPages, [])

  const select = (page: string, anchor?: string) => {
    setPicks({})
    openSettings(page, anchor)
  }
  /** Shows one of a page's list, or the list again: there the person goes on where they left it. */
  const pick = (id?: string) => {
    flushSync(() => setPicks({ [active]: id }))
    if (picked && !id) document.querySelector<HTMLElement>(`[data-opens="${CSS.escape(picked)}"]`)?.focus()
  }
  const { server } = workspace
  const UserPage = isKeyOf(userPageBodies, active) ? userPageBodies[active] : undefined
  const ServerPage = isKeyOf(serverPageBodies, active) ? serverPageBodies[active] : undefined
  return (
    <SettingsDialogFrame
      open
      onOpenChange={open => !open && closeSettings()}
      pages={pages}
      active={active}
      onSelect={select}
      entries={[...userSettingsIndex(isDesktop()), ...serverSettingsIndex]}
      anchor={location.anchor}
      contentKey={picked && `${active}/${picked}`}
    >
      {UserPage && <UserPage workspace={workspace} />}
      {ServerPage && server && (
        <ServerPage key={server._id} workspace={workspace} server={server} picked={picked} onPick={pick} />
      )}
    </SettingsDialogFrame>
  )
}

function usePages({ server, admin, can }: WorkspaceState) {
  const name = server?.name
  const business = server?.kind === 'business'
  const [auditLog, roles, timeout] = [can('can_view_audit_log'), can('can_manage_roles'), can('can_timeout')]
  return useMemo(
    () => [
      ...userSettingsPages(isDesktop()),
      ...(name === undefined ? [] : serverSettingsPages(name, { admin, auditLog, roles, timeout, business })),
    ],
    [name, admin, auditLog, roles, timeout, business],
  )
}

const isDesktop = () => getHost() !== undefined

const isKeyOf = <Table extends object>(table: Table, key: string): key is Extract<keyof Table, string> =>
  Object.hasOwn(table, key)
