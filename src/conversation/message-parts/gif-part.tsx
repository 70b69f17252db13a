import * as stylex from '@stylexjs/stylex'
import { Spinner } from '#design/indicators/spinner.tsx'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { GifSlot } from '../gifs/gif-player.tsx'
import type { GifMedia } from '../gifs/gif-provider.ts'
import { gifRoom } from '../gifs/gif-room.ts'
import type { MessageGif } from '../gifs/message-gif.ts'

/** Its provider's pictures, as far as they are there. */
export type PlayedMessageGif =
  | { readonly state: 'loading' }
  | { readonly state: 'gone' }
  | ({ readonly state: 'ready' } & GifMedia)

type GifPartProps = {
  readonly gif: MessageGif
  readonly played: PlayedMessageGif
  readonly reduceMotion?: boolean
}

/** A message's GIF. It has its size from the start, so that nothing moves when it arrives. */
export function GifPart({ gif: { width, height, title }, played, reduceMotion }: GifPartProps) {
  if (played.state === 'loading') {
    return (
      <div {...stylex.props(styles.spaced, styles.place, gifRoom.sized(width, width / height))}>
        <Spinner size="large" aria-label={`Loading ${title || 'GIF'}`} />
      </div>
    )
  }
  const media = played.state === 'gone' ? { still: '', unavailable: true } : { src: played.src, still: played.still }
  return (
    <GifSlot {...media} width={width} height={height} label={title} reduceMotion={reduceMotion} className={spaced} />
  )
}

const styles = stylex.create({
  spaced: { marginBlockStart: spaceTokens.size1 },
  place: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundNeutralTintFaint,
    borderRadius: cornerTokens.cornerLarge,
    color: colorTokens.textMuted,
    display: 'flex',
    justifyContent: 'center',
  },
})

const { className: spaced } = stylex.props(styles.spaced)
