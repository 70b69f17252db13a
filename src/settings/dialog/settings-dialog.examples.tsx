import { useState } from 'react'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { serverSettingsIndex, userSettingsIndex } from '../search/settings-index.ts'
import { SettingsDialogFrame } from './settings-dialog-frame.tsx'
import { activeSettingsPage, serverSettingsPages, userSettingsPages } from './settings-pages.ts'
import { useConfirmDialog } from './use-confirm-dialog.tsx'

const all = { admin: true, auditLog: true, roles: true, timeout: true, business: false }
const pages = [...userSettingsPages(true), ...serverSettingsPages('The harbour of all the boats that come in', all)]
const entries = [...userSettingsIndex(true), ...serverSettingsIndex]

export function Settings({ page = 'profile' }: { readonly page?: string }) {
  const [[active, anchor], select] = useState<readonly [page: string, anchor?: string]>([page])
  const [question, ask] = useConfirmDialog()
  const [isOpen, setOpen] = useState(true)
  const askFirst = () => ask({ title: 'Give it away?', body: 'To Sam.', action: 'Give', run: () => setOpen(false) })
  return (
    <SettingsDialogFrame
      open={isOpen}
      onOpenChange={setOpen}
      pages={pages}
      active={activeSettingsPage(pages, active)}
      onSelect={(...next) => select(next)}
      entries={entries}
      anchor={anchor}
    >
      <SettingsGroup title={`Settings of ${active}`}>
        {entries
          .filter(entry => entry.page === active)
          .map(({ anchor: id = '', label }) => (
            <SettingsActionRow key={id} id={id} label={label} action="Change" onClick={askFirst} />
          ))}
      </SettingsGroup>
      {question}
    </SettingsDialogFrame>
  )
}

export const examples = {}
export const coveringExamples = { 'a page': Settings }
