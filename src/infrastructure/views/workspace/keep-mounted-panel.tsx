import { type ReactNode, useState } from 'react'

type PanelProps = { readonly active: boolean; readonly children: ReactNode }

/** Keeps what it has shown once, hidden and out of reach, so that it needn't be drawn anew. */
export function KeepMountedPanel({ active, children }: PanelProps) {
  const [wasActive, setActive] = useState(active)
  if (active && !wasActive) setActive(true)
  if (!active && !wasActive) return null
  return (
    <div hidden={!active} inert={!active}>
      {children}
    </div>
  )
}
