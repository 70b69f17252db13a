import { closeSettings } from '#src/navigation/settings-location.ts'
import { PlanUsage } from '#src/settings/plan/plan-usage.tsx'
import type { UserPageProps } from '../settings-page-props.ts'

export function PlanPage({ workspace: { setDialog } }: UserPageProps) {
  const claim = () => {
    closeSettings()
    setDialog({ kind: 'claim' })
  }
  return <PlanUsage onClaim={claim} />
}
