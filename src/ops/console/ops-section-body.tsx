import { type ComponentType, Suspense } from 'react'
import { MwCenter } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import type { OpsData } from './ops-data.ts'
import type { OpsSectionId } from './ops-sections.ts'
import type { OpsTarget } from './ops-values.ts'
import type { OpsConsoleData } from './use-ops-console-data.ts'

/** What every section may use of the console. */
export type OpsSectionProps = {
  readonly activeSection: OpsSectionId
  readonly data: OpsData
  /** The monthly hours of a server without an override. */
  readonly defaultVoiceCap: number
  readonly selected: OpsTarget | undefined
  readonly onNavigate: (section: OpsSectionId) => void
  readonly onInspect: (target: OpsTarget) => void
  readonly onSetFlag: OpsConsoleData['handleSetFlag']
  readonly onResolveError: OpsConsoleData['handleResolveError']
}

type OpsSectionBodyProps = Omit<OpsSectionProps, 'data'> & {
  readonly data: OpsData | undefined
  readonly loading: boolean
  readonly error: string | undefined
}

export function OpsSectionBody({ data, loading, error, ...rest }: OpsSectionBodyProps) {
  if (data) {
    const Section = sections[rest.activeSection]
    return (
      <Suspense>
        <Section data={data} {...rest} />
      </Suspense>
    )
  }
  if (loading) {
    return (
      <MwCenter padding={8}>
        <LoadingLine>Loading operator telemetry…</LoadingLine>
      </MwCenter>
    )
  }
  return error === undefined ? null : (
    <Callout variant="destructive">
      <MwCalloutTitle>Operator access required</MwCalloutTitle>
      <MwCalloutDescription>{error}</MwCalloutDescription>
    </Callout>
  )
}

const Overview = lateScreen(async () => (await import('../overview/ops-overview-section.tsx')).OpsOverviewSection)
const Health = lateScreen(async () => (await import('../health/ops-health-section.tsx')).OpsHealthSection)
const Billing = lateScreen(async () => (await import('../billing/ops-billing-section.tsx')).OpsBillingSection)
const Growth = lateScreen(async () => (await import('../growth/growth-section.tsx')).GrowthSection)
const Flags = lateScreen(async () => (await import('../flags/flags-section.tsx')).FlagsSection)
const Directory = lateScreen(async () => (await import('../directory/ops-directory.tsx')).DirectorySections)

const sections: Record<OpsSectionId, ComponentType<OpsSectionProps>> = {
  overview: Overview,
  health: Health,
  billing: Billing,
  growth: Growth,
  flags: Flags,
  users: Directory,
  servers: Directory,
  tenants: Directory,
}
