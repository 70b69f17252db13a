import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { scrimStyles } from '#design/styles/scrim-styles.ts'
import { cornerTokens, dimensionTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { useReducedMotion } from '../files/use-reduced-motion.ts'
import { gifRoom } from './gif-room.ts'
import { useInView } from './use-in-view.ts'

type GifPlayerProps = Omit<ComponentProps<'div'>, 'children'> & {
  readonly src: string
  /** One frame of it. */
  readonly still: string
  /** In pixels. */
  readonly width: number
  readonly height: number
  readonly label?: string
  readonly reduceMotion?: boolean
}
type GifSlotProps = Omit<GifPlayerProps, 'src'> & { readonly src?: string; readonly unavailable?: boolean }

/** A GIF where it stands in a message, or the notice that it is gone. */
export const GifSlot = ({ src, unavailable = false, ...rest }: GifSlotProps) =>
  unavailable || !src ? <GifUnavailable className={rest.className} /> : <GifPlayer key={src} src={src} {...rest} />

/** Plays a GIF while it is on the screen. */
export function GifPlayer(props: GifPlayerProps) {
  const { src, still, width, height, label, reduceMotion, className, style, ...rest } = props
  const [frame, setFrame] = useState<HTMLElement | null>(null)
  const isInView = useInView(frame)
  const isCalm = useReducedMotion(reduceMotion)
  const [isToggled, setToggled] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  if (hasFailed) return <GifUnavailable {...rest} className={className} style={style} />

  const isPlaying = isToggled === isCalm
  const own = stylex.props(styles.frame, gifRoom.sized(width, width / height))
  return (
    <div
      {...rest}
      ref={setFrame}
      className={joinClassNames(own.className, className)}
      style={{ ...own.style, ...style }}
    >
      <img
        src={isPlaying && isInView ? src : still}
        alt={label ? `GIF, ${label}` : 'GIF'}
        width={width}
        height={height}
        loading="lazy"
        fetchPriority="high" // else it waits for the open streams
        onError={() => setFailed(true)}
        {...stylex.props(styles.image)}
      />
      <ButtonRoot
        aria-label="Play GIF"
        aria-pressed={isPlaying}
        onClick={() => setToggled(!isToggled)}
        className={button}
      >
        <span {...stylex.props(scrimStyles.disc, styles.disc, isPlaying && styles.quiet)}>
          <MwIcon name={isPlaying ? 'pause' : 'play'} />
        </span>
      </ButtonRoot>
    </div>
  )
}

export const GifUnavailable = ({ className, ...rest }: ComponentProps<'div'>) => (
  <Text as="div" muted {...rest} className={joinClassNames(notice, className)}>
    <MwIcon name="image" />
    This GIF isn't available
  </Text>
)

const styles = stylex.create({
  frame: { borderRadius: cornerTokens.cornerLarge, overflow: 'hidden', position: 'relative' },
  image: { display: 'block', height: '100%', objectFit: 'cover', width: '100%' },
  button: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: 'inherit',
    borderStyle: 'none',
    cursor: 'pointer',
    display: 'flex',
    inset: 0,
    justifyContent: 'center',
    padding: 0,
    position: 'absolute',
  },
  disc: {
    height: dimensionTokens.heightLarge,
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'opacity',
    width: dimensionTokens.heightLarge,
  },
  quiet: { opacity: { default: 0, ':is(:hover > *, :focus-visible > *)': 1 } },
  notice: { alignItems: 'center', display: 'inline-flex', gap: spaceTokens.size2 },
})

const { className: button } = stylex.props(focusStyles.ring, styles.button)
const { className: notice } = stylex.props(styles.notice)
