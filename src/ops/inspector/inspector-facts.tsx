import type { ReactNode } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from '#design/facts/facts.tsx'
import { MwGrid, MwStack } from '#design/layout/stacks.tsx'
import { Meta } from '#design/type/text.tsx'
import { type OpsTarget, targetName } from '../console/ops-values.ts'
import { TonedText } from '../parts/tones.tsx'
import type { Directory } from './inspector-header.ts'

type Figure = readonly [label: string, value: string | number, isLow?: boolean]

/** The record's three most asked-for numbers. */
export const FigureTiles = ({ figures }: { readonly figures: readonly Figure[] }) => (
  <MwGrid columns={3} gap={3}>
    {figures.map(([label, value, isLow]) => (
      <MwStack key={label} gap={0}>
        <Meta>{label}</Meta>
        <TonedText variant="title" tone={isLow ? 'warning' : undefined}>
          {value}
        </TonedText>
      </MwStack>
    ))}
  </MwGrid>
)

type Fact = { readonly label: string; readonly code?: boolean; readonly value: ReactNode }

export const FactList = ({ facts }: { readonly facts: readonly Fact[] }) => (
  <Facts labelWidth="fixed">
    {facts.map(({ label, code, value }) => (
      <MwFactsRow key={label}>
        <MwFactsLabel>{label}</MwFactsLabel>
        <MwFactsValue code={code}>{value}</MwFactsValue>
      </MwFactsRow>
    ))}
  </Facts>
)

type JumpLinkProps = {
  readonly target: OpsTarget
  readonly onJump: (target: OpsTarget) => void
  readonly children: string
}

/** Leads to a related record, with a way back. */
export const JumpLink = ({ target, onJump, children }: JumpLinkProps) => (
  <LinkButton onClick={() => onJump(target)}>{children} ↗</LinkButton>
)

type ServerLinksProps = Pick<JumpLinkProps, 'onJump'> & {
  readonly ids: readonly string[]
  readonly directory: Directory
}

export const ServerLinks = ({ ids, directory, onJump }: ServerLinksProps) =>
  ids.map(id => (
    <JumpLink key={id} target={{ kind: 'server', id }} onJump={onJump}>
      {targetName({ kind: 'server', id }, directory)}
    </JumpLink>
  ))

type TenantLinkProps = Pick<JumpLinkProps, 'onJump'> & {
  readonly tenantId: string | null
  readonly tenantName: string
}

export const TenantLink = ({ tenantId, tenantName, onJump }: TenantLinkProps) =>
  tenantId === null ? (
    '—'
  ) : (
    <JumpLink target={{ kind: 'tenant', id: tenantId }} onJump={onJump}>
      {tenantName}
    </JumpLink>
  )
