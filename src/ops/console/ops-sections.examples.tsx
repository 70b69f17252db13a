import type { ComponentType } from 'react'
import { OpsBillingSection } from '../billing/ops-billing-section.tsx'
import { DirectorySections } from '../directory/ops-directory.tsx'
import { FlagsSection } from '../flags/flags-section.tsx'
import { GrowthSection } from '../growth/growth-section.tsx'
import { OpsHealthSection } from '../health/ops-health-section.tsx'
import { OpsInspector } from '../inspector/ops-inspector.tsx'
import { OpsOverviewSection } from '../overview/ops-overview-section.tsx'
import { sampleOpsData as data } from '../testing/sample-ops-data.ts'
import type { OpsSectionProps } from './ops-section-body.tsx'
import type { OpsSectionId } from './ops-sections.ts'
import type { OpsTarget } from './ops-values.ts'

const doNothing = () => {}
const settle = () => Promise.resolve()

const section = (Section: ComponentType<OpsSectionProps>, activeSection: OpsSectionId = 'overview') => (
  <div style={{ width: 960 }}>
    <Section
      activeSection={activeSection}
      data={data}
      defaultVoiceCap={60}
      selected={{ kind: 'user', id: 'u1' }}
      onNavigate={doNothing}
      onInspect={doNothing}
      onSetFlag={settle}
      onResolveError={settle}
    />
  </div>
)

const inspector = (target: OpsTarget) => (
  <div style={{ display: 'flex', height: 760, width: 1100 }}>
    <OpsInspector
      target={target}
      previousTarget={{ kind: 'tenant', id: 't1' }}
      users={data.users}
      servers={data.servers}
      tenants={data.tenants}
      defaultVoiceCap={60}
      onBack={doNothing}
      onClose={doNothing}
      onJump={doNothing}
      onSetServerOverride={settle}
      onSupportAction={settle}
    />
  </div>
)

export const examples = {
  overview: section(OpsOverviewSection),
  'errors and health': section(OpsHealthSection),
  billing: section(OpsBillingSection),
  growth: section(GrowthSection),
  flags: section(FlagsSection),
  users: section(DirectorySections, 'users'),
  servers: section(DirectorySections, 'servers'),
  tenants: section(DirectorySections, 'tenants'),
  'a user': inspector({ kind: 'user', id: 'u2' }),
  'a banned user': inspector({ kind: 'user', id: 'u3' }),
  'a server': inspector({ kind: 'server', id: 's1' }),
  'a tenant': inspector({ kind: 'tenant', id: 't1' }),
}
