import { type SubmitEvent, useState } from 'react'
import { Button, SmallButton } from '#design/button/button.tsx'
import { AmountField } from '#design/fields/amount-field.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { counted } from '#src/lib/counted.ts'
import type { OpsTarget } from '../console/ops-values.ts'
import type { SupportActionInput } from '../console/use-ops-console-data.ts'
import { isLowOnCredit, type UserRow } from '../directory/directory-rows.ts'
import { dollars } from '../parts/ops-numbers.ts'
import { DangerZone, ReasonedHold, Reversal } from './danger-zone.tsx'
import { FactList, FigureTiles, ServerLinks, TenantLink } from './inspector-facts.tsx'
import type { Directory } from './inspector-header.ts'
import { type SupportAct, useSupportAct } from './use-support-act.ts'

type UserFactsProps = {
  readonly user: UserRow
  readonly directory: Directory
  readonly onJump: (target: OpsTarget) => void
  readonly onSupportAction: (input: SupportActionInput) => Promise<void>
}

export function UserFacts({ user, directory, onJump, onSupportAction }: UserFactsProps) {
  const { act, reason, setReason } = useSupportAct(user.id, onSupportAction)
  return (
    <MwStack gap={4}>
      <FigureTiles
        figures={[
          ['30d spend', dollars(user.spend30dUsd)],
          ['Credits', user.comped ? 'Comped' : dollars(user.creditsUsd), isLowOnCredit(user)],
          ['Sessions', user.sessions],
        ]}
      />
      <FactList
        facts={[
          { label: 'Email', code: true, value: user.email },
          { label: 'Tenant', value: <TenantLink {...user} onJump={onJump} /> },
          { label: 'Client', code: true, value: user.client || '—' },
          {
            label: 'Owned servers',
            value:
              user.ownedServerIds.length === 0 ? (
                'None'
              ) : (
                <ServerLinks ids={user.ownedServerIds} directory={directory} onJump={onJump} />
              ),
          },
        ]}
      />
      <Separator />
      <SupportActionsPanel user={user} onAct={act} />
      <Separator />
      <UserDangerZone user={user} reason={reason} onReasonChange={setReason} onAct={act} />
    </MwStack>
  )
}

type PanelProps = { readonly user: UserRow; readonly onAct: SupportAct }

function SupportActionsPanel({ user, onAct }: PanelProps) {
  const { comped, sessions, handle } = user
  return (
    <MwStack gap={3}>
      <MwHeading level="h3">Support actions</MwHeading>
      {comped ? (
        <MutedText>Credit grants disabled while Comped billing is active.</MutedText>
      ) : (
        <CreditGrants user={user} onAct={onAct} />
      )}
      <MwRow justify="between" gap={3}>
        <MwStack gap={0}>
          <Text variant="label">Active sessions</Text>
          <MutedText>Sign out across desktop and web</MutedText>
        </MwStack>
        <SmallButton
          disabled={sessions === 0}
          data-agent-confirm={`Signs @${handle} out everywhere.`}
          onClick={() => onAct('revokeSessions', 'Operator session revocation')}
        >
          Revoke ({sessions})
        </SmallButton>
      </MwRow>
    </MwStack>
  )
}

const USUAL_GRANTS = [25, 100]

function CreditGrants({ user, onAct }: PanelProps) {
  const [custom, setCustom] = useState<number | null>(null)
  const [text, setText] = useState('')
  const confirm = `Grants wallet credit to @${user.handle}.`
  const grant = (amountUsd: number) => onAct('grantCredits', `Operator credit grant ($${amountUsd})`, { amountUsd })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (!custom) return
    setCustom(null)
    setText('')
    void grant(custom)
  }
  return (
    <MwStack as="form" gap={2} onSubmit={submit}>
      <Text variant="label">Grant wallet credit</Text>
      <MwRow gap={1} wrap={false} data-agent-confirm={confirm}>
        {USUAL_GRANTS.map(usual => (
          <Button key={usual} variant="outline" size="extra-small" onClick={() => grant(usual)}>
            +${usual}
          </Button>
        ))}
        <AmountField
          bare
          label="Custom credit USD"
          placeholder="Custom $"
          min={1}
          max={5000}
          value={custom}
          onValueChange={dollars => {
            setCustom(dollars)
            setText(String(dollars))
          }}
          onTextChange={setText}
        />
        <Button type="submit" size="extra-small" disabled={!(Number(text.replace(',', '.')) > 0)}>
          Grant
        </Button>
      </MwRow>
    </MwStack>
  )
}

type UserDangerZoneProps = PanelProps & {
  readonly reason: string
  readonly onReasonChange: (reason: string) => void
}

function UserDangerZone({ user, reason, onReasonChange, onAct }: UserDangerZoneProps) {
  const { handle, banReason, sessions, ownedServerIds } = user
  const owned = ownedServerIds.length
  const clause = owned > 0 ? ` and pauses joins on ${counted(owned, 'owned server')}` : ''
  return (
    <DangerZone>
      {user.status === 'banned' ? (
        <Reversal
          why={banReason && `Banned reason: ${banReason}`}
          confirm={`Lets @${handle} use the service again.`}
          onPress={() => onAct('restoreUser', 'Restored banned account')}
        >
          Restore account
        </Reversal>
      ) : (
        <ReasonedHold
          consequence={`Revokes ${counted(sessions, 'active session')}${clause}.`}
          reason={reason}
          onReasonChange={onReasonChange}
          reasonLabel="Audit reason (required to enable ban)"
          placeholder="e.g. Automated signup spam burst"
          confirm={`Bans @${handle} from the service.`}
          onHold={() => void onAct('banUser', '')}
        >
          {`Hold to ban @${handle}`}
        </ReasonedHold>
      )}
    </DangerZone>
  )
}
