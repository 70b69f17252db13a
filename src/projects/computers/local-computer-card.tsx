import { type SubmitEvent, useState } from 'react'
import { OutlineButton, QuietButton } from '#design/button/button.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { Input } from '#design/fields/input.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from '#design/indicators/status-pill.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemText, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import type { Here } from '#modules/computer/data.ts'
import { runsProject } from './computer-order.ts'

type LocalComputerCardProps = {
  readonly device: Here
  readonly projectId: string
  readonly canEdit: boolean
  /** Something is being changed, here or on another card. */
  readonly busy: boolean
  readonly onRunHere: (on: boolean) => void
  readonly onAllowFolder: (folder: string, onAdded: () => void) => void
  readonly onForgetFolder: (folder: string) => void
}

/** One of the viewer's computers, with the folders in which threads may work without asking. */
export function LocalComputerCard(props: LocalComputerCardProps) {
  const { device, projectId, canEdit, busy, onRunHere, onAllowFolder, onForgetFolder } = props
  const { name, folders, online } = device
  const isActive = runsProject(device, projectId)
  const state = online ? 'Online' : 'Away'
  return (
    <MwStack as="section" gap={3} aria-label={name}>
      <Item flush>
        <MwItemContent>
          <MwItemTitle wrap>
            {name}
            <StatusPill aria-label={state}>
              <MwStatusPillDot tone={online ? 'active' : 'neutral'} />
              <MwStatusPillText>{state}</MwStatusPillText>
            </StatusPill>
            {isActive && <Badge variant="primary">Active for this project</Badge>}
          </MwItemTitle>
          <MwItemDescription wrap>
            {folders.length === 0
              ? 'No allowed folders yet. Threads will ask before working in a folder.'
              : `${folders.length} allowed ${folders.length === 1 ? 'folder' : 'folders'}`}
          </MwItemDescription>
        </MwItemContent>
        <MwItemActions>
          <Text aria-hidden="true">Run here</Text>
          <Switch
            aria-label={`Run this project on ${name}`}
            checked={isActive}
            disabled={!canEdit || busy}
            onCheckedChange={on => onRunHere(on)}
          >
            <MwSwitchThumb />
          </Switch>
        </MwItemActions>
      </Item>
      {folders.length > 0 && (
        <MwItemGroup variant="bordered" aria-label={`Allowed folders on ${name}`}>
          {folders.map(folder => (
            <Item key={folder}>
              <ItemText title={folder} wrap>
                Threads can run commands and edit files here without asking.
              </ItemText>
              {canEdit && (
                <MwItemActions>
                  <QuietButton aria-label={`Remove ${folder}`} disabled={busy} onClick={() => onForgetFolder(folder)}>
                    Remove
                  </QuietButton>
                </MwItemActions>
              )}
            </Item>
          ))}
        </MwItemGroup>
      )}
      {canEdit && <AddFolder name={name} busy={busy} onAdd={onAllowFolder} />}
    </MwStack>
  )
}

type AddFolderProps = {
  readonly name: string
  readonly busy: boolean
  readonly onAdd: LocalComputerCardProps['onAllowFolder']
}

function AddFolder({ name, busy, onAdd }: AddFolderProps) {
  const [folder, setFolder] = useState('')
  const path = folder.trim()
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (path && !busy) onAdd(path, () => setFolder(''))
  }
  return (
    <MwRow as="form" gap={2} wrap={false} onSubmit={submit}>
      <MwStack grow>
        <Input
          aria-label={`Add allowed folder on ${name}`}
          placeholder="/Users/you/code/my-app"
          disabled={busy}
          value={folder}
          onValueChange={setFolder}
        />
      </MwStack>
      <OutlineButton type="submit" disabled={busy || !path}>
        Add folder
      </OutlineButton>
    </MwRow>
  )
}
