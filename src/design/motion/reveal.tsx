import * as stylex from '@stylexjs/stylex'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type ComponentProps } from 'react'
import { animateCollapsible, type Opening } from '#kit/overlays/collapsible/animate-collapsible.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

type RevealProps = ComponentProps<'div'> & { readonly show: boolean; readonly fade?: boolean }

/** A block that pushes what is below it away when it comes, and lets it back when it goes. */
export function Reveal({ show, ...rest }: RevealProps) {
  /** What is there at first doesn't come in, it is just there. */
  const [opening, setOpening] = useState<Opening>('mount')
  const [isThere, setThere] = useState(show)
  if (show && !isThere) setThere(true)
  if (!show && opening === 'mount') setOpening('animate')
  return isThere && <Block {...rest} show={show} opening={opening} onGone={() => setThere(false)} />
}

type BlockProps = RevealProps & { readonly opening: Opening; readonly onGone: () => void }

function Block({ show, fade = true, opening, onGone, className, ...rest }: BlockProps) {
  const element = useRef<HTMLDivElement>(null)
  const hear = useRef(() => {})
  const isOpen = useEffectEvent(() => show)
  const howToOpen = useEffectEvent(() => opening)
  const leave = useEffectEvent(onGone)

  useLayoutEffect(() => {
    if (!element.current) return undefined
    return animateCollapsible(element.current, {
      size: ({ style }, height) => style.setProperty('--reveal-height', height),
      isOpen: () => isOpen(),
      isExiting: () => !isOpen(),
      isFindable: () => false,
      opening: () => howToOpen(),
      reveal() {},
      trigger: () => undefined,
      subscribe(listener) {
        hear.current = listener
        return () => (hear.current = () => {})
      },
      settled() {},
      exited: () => leave(),
    })
  }, [])
  useEffect(() => hear.current(), [show])

  const { className: own } = stylex.props(styles.block, fade && styles.fading)
  return <div {...rest} ref={element} className={joinClassNames(own, className)} />
}

const AWAY = ':is([data-starting-style], [data-ending-style])'

const styles = stylex.create({
  block: {
    height: { default: 'var(--reveal-height)', [AWAY]: 0 },
    overflow: 'clip',
    overflowClipMargin: spaceTokens.size1, // focus rings stand out
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'height, opacity',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  fading: { opacity: { default: 1, [AWAY]: 0 } },
})
