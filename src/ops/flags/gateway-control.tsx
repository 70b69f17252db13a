import { FilterControl } from '../parts/filter-control.tsx'
import type { DecisionGateway } from './flag-readings.ts'

type GatewayControlProps = {
  readonly label: string
  readonly active: DecisionGateway
  readonly names: Readonly<Record<DecisionGateway, string>>
  readonly onSetFlag: (key: string, value: string) => void
}

/** Chooses for everybody which gateway is asked first. */
export const GatewayControl = ({ label, active, names, onSetFlag }: GatewayControlProps) => (
  <FilterControl
    label={label}
    value={active}
    items={[
      ['vercel', names.vercel],
      ['cloudflare', names.cloudflare],
    ]}
    confirm="Changes which gateway judges landed changes of the whole service first."
    onChange={gateway => onSetFlag('decision-gateway', gateway)}
  />
)
