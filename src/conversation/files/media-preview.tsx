import * as stylex from '@stylexjs/stylex'
import { cornerTokens } from '#design/tokens/tokens.stylex.ts'

type MediaPreviewProps = {
  readonly kind: 'image' | 'video' | 'audio'
  readonly url: string
  readonly name: string
}

/** Shows a picture, or plays a film or a sound. */
export function MediaPreview({ kind, url, name }: MediaPreviewProps) {
  if (kind === 'image') return <img src={url} alt={name} fetchPriority="high" {...stylex.props(styles.seen)} />
  if (kind === 'video')
    return <video src={url} aria-label={name} controls preload="metadata" {...stylex.props(styles.seen)} />
  return <audio src={url} aria-label={name} controls preload="metadata" {...stylex.props(styles.heard)} />
}

const styles = stylex.create({
  seen: {
    borderRadius: cornerTokens.cornerMedium,
    display: 'block',
    marginInline: 'auto',
    maxHeight: '100%',
    maxWidth: '100%',
  },
  heard: { width: '100%' },
})
