import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef } from 'react'
import { Avatar, MwAvatarFallback } from '#design/avatar/avatar.tsx'
import { identityInitials, identityTint } from '#design/avatar/identity.ts'
import { IconButton } from '#design/button/icon-button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { useCopied } from '#design/button/use-copied.ts'
import { MwShellAside } from '#design/frame/shell-panes.tsx'
import { MwShellScrollPane } from '#design/frame/shell-scroll.tsx'
import { MwStatusPillText, StatusPill } from '#design/indicators/status-pill.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText } from '#design/type/text.tsx'
import { isNothingFocused } from '#kit/behaviours/focus-request.ts'
import { type OpsTarget, targetName } from '../console/ops-values.ts'
import type { OpsConsoleData } from '../console/use-ops-console-data.ts'
import { ToneDot } from '../parts/tones.tsx'
import { type Directory, inspectorHeader } from './inspector-header.ts'
import { ServerFacts } from './server-facts.tsx'
import { TenantFacts } from './tenant-facts.tsx'
import { UserFacts } from './user-facts.tsx'

type OpsInspectorProps = Directory & {
  readonly target: OpsTarget
  readonly previousTarget: OpsTarget | undefined
  readonly defaultVoiceCap: number
  readonly onBack: () => void
  readonly onClose: () => void
  readonly onJump: (target: OpsTarget) => void
  readonly onSetServerOverride: OpsConsoleData['handleSetServerOverride']
  readonly onSupportAction: OpsConsoleData['handleSupportAction']
}

/** One customer, and what support may do for them. It knows what the console has loaded. */
export function OpsInspector({ target, previousTarget, onBack, onClose, ...props }: OpsInspectorProps) {
  const { kind, id } = target
  const { title, subtitle, status, tone } = inspectorHeader(target, props)
  const aside = useRef<HTMLElement>(null)
  useEffect(() => {
    if (isNothingFocused()) aside.current?.focus() // the link that led here is gone
  }, [kind, id])
  return (
    <MwShellAside ref={aside} tabIndex={-1} aria-label="Support inspector" {...stylex.props(styles.unmarked)}>
      <MwShellScrollPane>
        <MwStack gap={4} padding={4}>
          <MwStack gap={3}>
            {previousTarget && (
              <MwRow>
                <LinkButton onClick={onBack}>← Back to {targetName(previousTarget, props)}</LinkButton>
              </MwRow>
            )}
            <MwRow gap={3} wrap={false} align="start">
              <Avatar shape={kind === 'user' ? 'circle' : 'tile'} tone={identityTint(id)} aria-hidden="true">
                <MwAvatarFallback>{identityInitials(title)}</MwAvatarFallback>
              </Avatar>
              <MwStack gap={1} grow>
                <MwRow gap={2}>
                  <MwHeading>{title}</MwHeading>
                  <StatusPill>
                    <ToneDot tone={tone} />
                    <MwStatusPillText>{status}</MwStatusPillText>
                  </StatusPill>
                </MwRow>
                <MutedText variant="code">{subtitle}</MutedText>
                <CopyId key={id} id={id} />
              </MwStack>
              <IconButton icon="close" aria-label="Close inspector" onClick={onClose} />
            </MwRow>
          </MwStack>
          <InspectorBody key={`${kind} ${id}`} target={target} {...props} />
        </MwStack>
      </MwShellScrollPane>
    </MwShellAside>
  )
}

function CopyId({ id }: { readonly id: string }) {
  const { isCopied, copy } = useCopied()
  return (
    <MwRow>
      <LinkButton onClick={() => copy(id)}>{isCopied ? 'Copied' : 'Copy ID'}</LinkButton>
    </MwRow>
  )
}

type InspectorBodyProps = Omit<OpsInspectorProps, 'previousTarget' | 'onBack' | 'onClose'>

function InspectorBody({ target: { kind, id }, ...props }: InspectorBodyProps) {
  const { users, servers, tenants, onJump, onSupportAction } = props
  const directory = { users, servers, tenants }
  if (kind === 'user') {
    const user = users.find(row => row.id === id)
    return user && <UserFacts user={user} directory={directory} onJump={onJump} onSupportAction={onSupportAction} />
  }
  if (kind === 'tenant') {
    const tenant = tenants.find(row => row.id === id)
    return tenant && <TenantFacts tenant={tenant} directory={directory} onJump={onJump} />
  }
  const server = servers.find(row => row.id === id)
  return (
    server && (
      <ServerFacts
        server={server}
        users={users}
        defaultVoiceCap={props.defaultVoiceCap}
        onJump={onJump}
        onSetServerOverride={props.onSetServerOverride}
        onSupportAction={onSupportAction}
      />
    )
  )
}

const styles = stylex.create({ unmarked: { outlineStyle: 'none' } })
