import { useMemo } from 'react'
import { Command, MwCommandDialog, MwCommandEmpty, MwCommandInput } from '#design/menus/command.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { PlaceMark } from '../marks/place-mark.ts'
import { AnchoredOptionList } from './anchored-option-list.tsx'
import { channelEntry, FinderSections, memberEntry } from './finder-sections.tsx'
import { useFinder } from './use-finder.ts'

type ForwardPickerProps = {
  readonly dms: readonly { readonly id: string; readonly member: AvatarMember; readonly label?: string }[]
  readonly channels: readonly {
    readonly id: string
    readonly name: string
    readonly server: string
    readonly mark?: PlaceMark
  }[]
  /** The label names the place in a notice. */
  readonly onPick: (id: string, label: string) => void
  readonly onClose: () => void
}

/** Asks where a message should go. */
export function ForwardPicker({ dms, channels, onPick, onClose }: ForwardPickerProps) {
  const all = useMemo(() => {
    const pick = (id: string, label: string) => ({
      onChoose: () => {
        onClose()
        onPick(id, label)
      },
    })
    return [
      {
        heading: 'Direct messages',
        entries: dms.map(({ id, member, label = member.name }) => ({
          ...memberEntry('@', id, member),
          ...pick(id, label),
        })),
      },
      {
        heading: 'Text channels',
        entries: channels.map(channel => ({ ...channelEntry('#', channel), ...pick(channel.id, `#${channel.name}`) })),
      },
    ]
  }, [dms, channels, onPick, onClose])
  const { query, find } = useFinder()
  const { sections, palette } = find(all)
  return (
    <DialogRoot open onOpenChange={isOpen => !isOpen && onClose()}>
      <MwCommandDialog aria-label="Forward to">
        <Command {...palette} aria-label="Forward to">
          <MwCommandInput aria-label="Forward to" placeholder="Forward to…" />
          <MwCommandEmpty>Nothing by that name.</MwCommandEmpty>
          <AnchoredOptionList listKey={query}>
            <div data-agent-confirm="Sends this message as you" style={{ display: 'contents' }}>
              <FinderSections sections={sections} query={query} />
            </div>
          </AnchoredOptionList>
        </Command>
      </MwCommandDialog>
    </DialogRoot>
  )
}
