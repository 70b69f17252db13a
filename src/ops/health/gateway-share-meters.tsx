import { FittingGrid } from '../parts/fitting-grid.tsx'
import { OpsMeter } from '../parts/ops-meter.tsx'

type GatewayShareMetersProps = {
  readonly teskShare: number
  readonly verified: number
  readonly verifiedShare: number
  readonly total: number
}

export function GatewayShareMeters({ teskShare, verified, verifiedShare, total }: GatewayShareMetersProps) {
  if (total === 0) return null
  return (
    <FittingGrid tile="large">
      <OpsMeter
        label="Gateway share"
        value={teskShare}
        text={`${teskShare}% Tesk · ${(100 - teskShare).toFixed(1)}% Marlo`}
      />
      <OpsMeter
        label="Triage outcomes"
        value={verifiedShare}
        text={`${verified} auto-verified (${verifiedShare}%) · ${total - verified} review`}
      />
    </FittingGrid>
  )
}
