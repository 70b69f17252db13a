import { MwStack } from '#design/layout/stacks.tsx'
import type { OpsTarget } from '../console/ops-values.ts'
import type { TenantRow } from '../directory/directory-rows.ts'
import { dollars } from '../parts/ops-numbers.ts'
import { FactList, FigureTiles, ServerLinks } from './inspector-facts.tsx'
import type { Directory } from './inspector-header.ts'

type TenantFactsProps = {
  readonly tenant: TenantRow
  readonly directory: Directory
  readonly onJump: (target: OpsTarget) => void
}

export const TenantFacts = ({ tenant, directory, onJump }: TenantFactsProps) => (
  <MwStack gap={4}>
    <FigureTiles
      figures={[
        ['Seats', `${tenant.seats}/${tenant.seatCap}`],
        ['Credits', tenant.comped ? 'Comped' : dollars(tenant.creditsUsd, 0), tenant.status === 'low-credit'],
        ['30d spend', dollars(tenant.spend30dUsd, 0)],
      ]}
    />
    <FactList
      facts={[
        { label: 'Plan', value: `${tenant.plan}${tenant.comped ? ' · Comped' : ''}` },
        { label: 'Domains', code: true, value: tenant.domains.join(', ') || '—' },
        {
          label: 'Linked servers',
          value: <ServerLinks ids={tenant.serverIds} directory={directory} onJump={onJump} />,
        },
      ]}
    />
  </MwStack>
)
