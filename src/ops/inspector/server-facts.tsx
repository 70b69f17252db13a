import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwSelectContent, MwSelectGroupLabel, MwSelectItem, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { SelectGroup } from '#kit/menus/select/select-parts.tsx'
import { opsFlagBounds } from '#modules/ops/flag-bounds.ts'
import { OpsStepper } from '../console/ops-stepper.tsx'
import type { OpsTarget } from '../console/ops-values.ts'
import type { ServerOverridePatch, SupportActionInput } from '../console/use-ops-console-data.ts'
import { type ServerRow, type UserRow, voiceCapOf, voiceShareOf } from '../directory/directory-rows.ts'
import { dollars } from '../parts/ops-numbers.ts'
import { DangerZone, ReasonedHold, Reversal } from './danger-zone.tsx'
import { FactList, FigureTiles, JumpLink, TenantLink } from './inspector-facts.tsx'
import { type SupportAct, useSupportAct } from './use-support-act.ts'

const NEAR_CAP = 0.8

type ServerFactsProps = {
  readonly server: ServerRow
  readonly users: readonly UserRow[]
  readonly defaultVoiceCap: number
  readonly onJump: (target: OpsTarget) => void
  readonly onSetServerOverride: (serverId: string, patch: ServerOverridePatch) => Promise<void>
  readonly onSupportAction: (input: SupportActionInput) => Promise<void>
}

export function ServerFacts({ server, onJump, onSupportAction, ...props }: ServerFactsProps) {
  const { id, ownerId } = server
  const { act, reason, setReason } = useSupportAct(id, onSupportAction)
  const isNearCap = voiceShareOf(server, props.defaultVoiceCap) >= NEAR_CAP
  return (
    <MwStack gap={4}>
      <FigureTiles
        figures={[
          ['Members', server.members],
          ['Voice', `${server.voiceHours.toFixed(1)}h`, isNearCap],
          ['30d spend', dollars(server.spend30dUsd, 0)],
        ]}
      />
      <FactList
        facts={[
          {
            label: 'Owner',
            value: (
              <JumpLink target={{ kind: 'user', id: ownerId }} onJump={onJump}>
                {`@${server.ownerHandle}`}
              </JumpLink>
            ),
          },
          { label: 'Tenant', value: <TenantLink {...server} onJump={onJump} /> },
        ]}
      />
      <Separator />
      <ServerControlsPanel
        server={server}
        users={props.users}
        defaultVoiceCap={props.defaultVoiceCap}
        onOverride={patch => props.onSetServerOverride(id, patch)}
        onAct={act}
      />
      <Separator />
      <ServerDangerZone server={server} reason={reason} onReasonChange={setReason} onAct={act} />
    </MwStack>
  )
}

type ServerPanelProps = { readonly server: ServerRow; readonly onAct: SupportAct }

type ServerControlsPanelProps = ServerPanelProps &
  Pick<ServerFactsProps, 'users' | 'defaultVoiceCap'> & {
    readonly onOverride: (patch: ServerOverridePatch) => Promise<void>
  }

function ServerControlsPanel({ server, users, defaultVoiceCap, onOverride, onAct }: ServerControlsPanelProps) {
  const { name, joinsPaused, voiceCapOverride } = server
  const capConfirm = `Changes the monthly voice cap of ${name}.`
  return (
    <MwStack gap={3}>
      <MwHeading level="h3">Server controls</MwHeading>
      <MwRow justify="between" gap={3} data-agent-confirm={capConfirm}>
        <MwStack gap={0}>
          <Text variant="label">Voice cap override</Text>
          <MwRow gap={2}>
            <MutedText>Default {defaultVoiceCap}h / mo</MutedText>
            {voiceCapOverride !== null && (
              <LinkButton onClick={() => onOverride({ voiceCapHours: null })}>Reset</LinkButton>
            )}
          </MwRow>
        </MwStack>
        <OpsStepper
          size="small"
          label="Server voice cap override"
          {...opsFlagBounds('voice-cap-hours')}
          value={voiceCapOf(server, defaultVoiceCap)}
          formatValue={hours => `${hours}h`}
          onValueChange={voiceCapHours => void onOverride({ voiceCapHours })}
        />
      </MwRow>
      <MwRow justify="between" gap={3}>
        <MwStack gap={0}>
          <Text variant="label">Pause new joins</Text>
          <MutedText>Blocks invite links without closing</MutedText>
        </MwStack>
        <Switch
          aria-label="Pause new joins"
          checked={joinsPaused}
          data-agent-confirm={`${joinsPaused ? 'Lets people join' : 'Keeps people from joining'} ${name}${joinsPaused ? ' again' : ''}.`}
          onCheckedChange={paused => void onOverride({ joinsPaused: paused })}
        >
          <MwSwitchThumb />
        </Switch>
      </MwRow>
      <OwnershipTransfer server={server} users={users} onAct={onAct} />
    </MwStack>
  )
}

type OwnershipTransferProps = ServerPanelProps & Pick<ServerFactsProps, 'users'>

function OwnershipTransfer({ server, users, onAct }: OwnershipTransferProps) {
  const [nextOwnerId, setNextOwnerId] = useState<string>()
  const others = users.filter(({ id }) => id !== server.ownerId)
  if (others.length === 0) return null
  return (
    <MwStack gap={2} align="start">
      <LabelledField label="Transfer ownership">
        <Select
          placeholder="Choose next owner…"
          value={nextOwnerId ?? null}
          onValueChange={id => setNextOwnerId(id ?? undefined)}
        >
          <MwSelectTrigger />
          <MwSelectContent>
            <SelectGroup>
              <MwSelectGroupLabel>Accounts</MwSelectGroupLabel>
              {others.map(({ id, handle }) => (
                <MwSelectItem key={id} value={id}>
                  @{handle}
                </MwSelectItem>
              ))}
            </SelectGroup>
          </MwSelectContent>
        </Select>
      </LabelledField>
      <SmallButton
        disabled={nextOwnerId === undefined}
        data-agent-confirm={`Gives ${server.name} to another owner.`}
        onClick={() => onAct('transferServerOwner', 'Operator ownership transfer', { nextOwnerId })}
      >
        Transfer ownership
      </SmallButton>
    </MwStack>
  )
}

type ServerDangerZoneProps = ServerPanelProps & {
  readonly reason: string
  readonly onReasonChange: (reason: string) => void
}

function ServerDangerZone({ server, reason, onReasonChange, onAct }: ServerDangerZoneProps) {
  const { name, closeReason } = server
  return (
    <DangerZone>
      {server.status === 'closed' ? (
        <Reversal
          why={closeReason && `Closed reason: ${closeReason}`}
          confirm={`Opens ${name} again.`}
          onPress={() => onAct('reopenServer', 'Reopened closed server')}
        >
          Reopen server
        </Reversal>
      ) : (
        <ReasonedHold
          consequence={`Disconnects ${server.members} members and archives ${server.projects} projects.`}
          reason={reason}
          onReasonChange={onReasonChange}
          reasonLabel="Audit reason (required to enable close)"
          placeholder="e.g. Duplicate workspace requested by owner"
          confirm={`Closes ${name} for everybody in it.`}
          onHold={() => void onAct('closeServer', '')}
        >
          {`Hold to close ${name}`}
        </ReasonedHold>
      )}
    </DangerZone>
  )
}
