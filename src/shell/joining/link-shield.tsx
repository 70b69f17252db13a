import type { ReactNode } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import type { IconName } from '#design/icons/icon.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { Shield } from '#design/states/shield.tsx'
import { useNavigateTo } from '#src/navigation/navigation.ts'

type LinkShieldProps = { readonly icon: IconName; readonly what: string; readonly children: ReactNode }

/** Keeps a way home open when what a link leads to can't be drawn. */
export function LinkShield({ icon, what, children }: LinkShieldProps) {
  const navigateTo = useNavigateTo()
  const goHome = <OutlineButton onClick={() => navigateTo('/')}>Go home</OutlineButton>
  const fallback = (
    <EmptyState
      icon={icon}
      title={`Couldn't load this ${what}`}
      description="Try opening the link again."
      action={goHome}
    />
  )
  return <Shield fallback={fallback}>{children}</Shield>
}
