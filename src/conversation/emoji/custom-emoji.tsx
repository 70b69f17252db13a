import { type ComponentProps, type CSSProperties, type ReactNode, useState } from 'react'
import { useCustomEmoji } from './custom-emoji-context.ts'
import { findCustomEmoji } from './find-custom-emoji.ts'

type CustomEmojiProps = {
  /** A standard emoji, or the `:name:` of one of the server's own. */
  readonly emoji: string
  readonly className?: string
  readonly style?: CSSProperties
}

/** Draws one of the server's own emoji as its picture, and any other text as it is. */
export function CustomEmoji({ emoji, className, style }: CustomEmojiProps) {
  const entry = findCustomEmoji(emoji, useCustomEmoji())
  if (!entry) return emoji
  const looks = { title: emoji, className, style }
  return (
    <ImageWithFallback
      {...looks}
      src={entry.url}
      alt={emoji}
      draggable={false}
      fallback={<span {...looks}>{emoji}</span>}
    />
  )
}

type ImageWithFallbackProps = ComponentProps<'img'> & { readonly fallback: ReactNode }

/** Shows something else where the picture can't be loaded; a new address is tried again. */
export function ImageWithFallback({ src, fallback, onError, ...rest }: ImageWithFallbackProps) {
  const [failed, setFailed] = useState<string>()
  if (src === undefined || src === failed) return fallback
  return (
    <img
      fetchPriority="high" // else it waits for the open streams
      {...rest}
      src={src}
      onError={event => {
        setFailed(src)
        onError?.(event)
      }}
    />
  )
}
