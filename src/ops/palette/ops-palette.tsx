import {
  Command,
  MwCommandDialog,
  MwCommandEmpty,
  MwCommandGroupLabel,
  MwCommandInput,
  MwCommandList,
  MwCommandOption,
} from '#design/menus/command.tsx'
import { CommandGroup } from '#kit/collections/command/command-parts.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import type { OpsData } from '../console/ops-data.ts'
import type { OpsSectionId } from '../console/ops-sections.ts'
import type { OpsTarget } from '../console/ops-values.ts'
import { paletteGroups } from './palette-groups.ts'

type OpsPaletteProps = {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly data: OpsData
  readonly onNavigate: (section: OpsSectionId) => void
  readonly onInspect: (target: OpsTarget) => void
  readonly onOpenAudit: () => void
}

/** Goes by keyboard to a section, the audit log or a customer. */
export function OpsPalette({ open, onOpenChange, data, onNavigate, onInspect, onOpenAudit }: OpsPaletteProps) {
  const groups = paletteGroups(data)
  const go = (value: string) => {
    const entry = groups.flatMap(({ entries }) => entries).find(one => one.value === value)
    if (!entry) return
    onOpenChange(false)
    if (entry.leadsTo === 'audit-log') return onOpenAudit()
    onNavigate(entry.leadsTo.section)
    if (entry.leadsTo.target) onInspect(entry.leadsTo.target)
  }
  return (
    <DialogRoot open={open} onOpenChange={onOpenChange}>
      <MwCommandDialog aria-label="Ops command palette">
        <Command autoHighlight onAction={go}>
          <MwCommandInput
            aria-label="Jump to view, user, server, tenant, or flag"
            placeholder="Jump to a user, server, tenant, flag, or view…"
          />
          <MwCommandEmpty>No matching ops views or records.</MwCommandEmpty>
          <MwCommandList>
            {groups.map(({ label, entries }) => (
              <CommandGroup key={label}>
                <MwCommandGroupLabel>{label}</MwCommandGroupLabel>
                {entries.map(({ value, text }) => (
                  <MwCommandOption key={value} value={value} label={text}>
                    {text}
                  </MwCommandOption>
                ))}
              </CommandGroup>
            ))}
          </MwCommandList>
        </Command>
      </MwCommandDialog>
    </DialogRoot>
  )
}
