import { AnimatePresence, LazyMotion, MotionConfig } from 'motion/react'
import * as m from 'motion/react-m'
import { useMemo, type ComponentProps, type ReactNode } from 'react'
import { readDurationVar } from '../tokens/read-duration-var.ts'

type PresenceProps = {
  /** False: what is there at first doesn't come in, it is just there. */
  readonly initial?: boolean
  /** `PresenceItem`s with keys. */
  readonly children: ReactNode
}

/** They are large, and what is there at first doesn't move. */
const loadFeatures = async () => (await import('./motion-features.ts')).domMax

/** A list whose items come, move and leave in motion. The element around it must be positioned. */
export function Presence({ initial, children }: PresenceProps) {
  const transition = useMemo(() => readTransition(), [])
  return (
    <MotionConfig transition={transition}>
      <LazyMotion features={loadFeatures} strict>
        <AnimatePresence initial={initial} mode="popLayout">
          {children}
        </AnimatePresence>
      </LazyMotion>
    </MotionConfig>
  )
}

type ItemProps = ComponentProps<typeof m.div> & {
  readonly as?: keyof typeof elements
  readonly preset?: keyof typeof presets
}

export function PresenceItem({ as = 'div', preset = 'rise', ...rest }: ItemProps) {
  const Element: typeof m.div = elements[as]
  return <Element layout="position" {...presets[preset]} {...rest} />
}

const elements = { div: m.div, li: m.li as typeof m.div, span: m.span as typeof m.div }

const between = (away: Readonly<Record<string, number | string>>, here: Readonly<Record<string, number | string>>) => ({
  initial: { opacity: 0, ...away },
  animate: { opacity: 1, ...here },
  exit: { opacity: 0, ...away },
})

/** The same ways to come in as `entrances`, and back. */
const presets = {
  fade: between({}, {}),
  rise: between({ y: 8 }, { y: 0 }),
  nudge: between({ y: 4 }, { y: 0 }),
  scaleIn: between({ scale: 0.96 }, { scale: 1 }),
  side: between({ x: -8 }, { x: 0 }),
}

/** The standard transition of the style sheets, as numbers. It takes no time for people who want less motion. */
function readTransition() {
  const root = document.documentElement
  const scale = Number(getComputedStyle(root).getPropertyValue('--mw-motion-scale') || 1)
  const duration = readDurationVar(root, 'var(--mw-semantic-motion-duration-standard)') / 1000
  return { duration: duration * scale, ease: [0.2, 0, 0, 1] as const }
}
