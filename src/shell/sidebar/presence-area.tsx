import * as stylex from '@stylexjs/stylex'
import { type ReactNode, type RefObject, Suspense, useEffect, useState } from 'react'
import { lateScreen } from '#design/states/late-screen.tsx'
import { windowArea } from '#src/places/presence/area.ts'
import { usePresenceRoom } from '#src/places/presence/use-presence-room.ts'

const CursorOverlay = lateScreen(async () => (await import('#src/places/presence/cursor-overlay.tsx')).CursorOverlay)

type PresenceAreaProps = {
  readonly room: string | undefined
  readonly userId: string | undefined
  /** The room covers the window but for this part. */
  readonly exclude?: RefObject<HTMLElement | null>
  readonly children: ReactNode
}

/** Shows the pointers of whoever looks at the same place. */
export function PresenceArea({ room, userId, exclude, children }: PresenceAreaProps) {
  const isWide = exclude !== undefined
  const { ref, feed } = usePresenceRoom(useStay(room), userId, { viewport: isWide, exclude })
  return (
    <div ref={ref} {...stylex.props(styles.area)}>
      {children}
      <Suspense>{feed && <CursorOverlay feed={feed} bounds={isWide ? windowArea : undefined} />}</Suspense>
    </div>
  )
}

/** Long enough to tell who stays in a place from who only passes through. */
const STAY_MS = 300

/** The room once the person has stayed in it: opening a connection takes time that the place itself needs first. */
function useStay(room: string | undefined): string | undefined {
  const [stayedIn, setStayedIn] = useState<string>()
  useEffect(() => {
    const timer = setTimeout(() => setStayedIn(room), STAY_MS)
    return () => clearTimeout(timer)
  }, [room])
  return stayedIn === room ? room : undefined
}

const styles = stylex.create({
  area: {
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    height: '100%', // the side panel is no flex container
    minHeight: 0,
    position: 'relative',
  },
})
