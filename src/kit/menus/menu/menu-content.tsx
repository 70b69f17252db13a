import { type ComponentProps, type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { useContentRegistration } from '#kit/collections/list-parts/default-content.tsx'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { requireHandle as useRequiredHandle } from '#kit/core/parts/part-scope.ts'
import { popupContent } from '#kit/overlays/popup/page-parts.tsx'
import { menu } from './menu.ts'

const { Content, Viewport } = bindParts(menu, { content: 'div', viewport: 'div' })
const Popup = popupContent(menu, Content, Viewport)

type MenuContentProps = ComponentProps<typeof Content> & {
  /** Its entries come while it is open. */
  readonly loading?: boolean
}

/** The open menu. That of a submenu stands where it is written. */
export function MenuContent({ loading, children, ...props }: MenuContentProps) {
  const isNested = useRequiredHandle(menu).instance.get().nested
  useContentRegistration()
  const Place = isNested ? Content : Popup
  return (
    <Place {...props}>
      {state => (
        <Entries opening={loading || props.keepMounted ? null : state.opening}>
          {typeof children === 'function' ? children(state) : children}
        </Entries>
      )}
    </Place>
  )
}
export const MenuSubmenuContent = MenuContent

/** What the opening itself brings comes within this time, in which nobody presses an entry that has just changed. */
const OPENING_MS = 450

type EntriesProps = { readonly opening: object | null; readonly children: ReactNode }

/** They stay as they were when the menu opened: whoever aims at one of them gets no other by the news of that moment. */
function Entries({ opening, children }: EntriesProps) {
  const [kept, setKept] = useState<{ readonly opening: object | null; readonly entries: ReactNode }>()
  const keep = useEffectEvent(() => setKept({ opening, entries: children }))
  useEffect(() => {
    const timer = opening && setTimeout(keep, OPENING_MS)
    return () => clearTimeout(timer ?? undefined)
  }, [opening])
  return opening && kept?.opening === opening ? kept.entries : children
}
