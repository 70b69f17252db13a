import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { BrandButton } from '../brands/brand-button.tsx'
import type { ConnectorRowProps } from './connector-row.tsx'

/** The one thing that a connector's state calls for. */
export function ConnectorRowAction({ row, state, actions, disabled }: ConnectorRowProps) {
  const { name, url, protocol, status, signedIn } = row
  const { waiting, busy } = state
  const isAgent = protocol === 'a2a'
  const isBusy = busy !== ''
  if (waiting) return <QuietButton onClick={() => actions.cancel(name)}>Cancel</QuietButton>
  if (status === 'ready') return null
  if (status === 'needs_sign_in' && !isAgent)
    return (
      <BrandButton
        url={url}
        type="button"
        size="small"
        aria-label={`Connect ${name}`}
        disabled={disabled || isBusy}
        onClick={() => void actions.connect(name)}
      >
        {busy === 'connect' ? 'Opening…' : 'Connect'}
      </BrandButton>
    )

  const isUnknown = status === 'unknown'
  const label = isUnknown ? 'Check' : isAgent ? 'Refresh' : 'Reconnect'
  const act = isUnknown || isAgent || signedIn ? actions.check : actions.connect
  return (
    <SmallButton
      aria-label={`${label} ${name}`}
      disabled={isBusy || (disabled && !isUnknown)}
      onClick={() => void act(name)}
    >
      {label}
    </SmallButton>
  )
}
