import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useEffect, useRef } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'

type Look = {
  readonly fit?: 'cover' | 'contain'
  /** As in a mirror, which is how people know themselves. */
  readonly mirror?: boolean
}

export function CallVideo({ fit = 'cover', mirror = false, className, ...rest }: Look & ComponentProps<'video'>) {
  const { className: own } = stylex.props(styles.video, styles[fit], mirror && styles.mirrored)
  // oxlint-disable-next-line jsx-a11y/media-has-caption -- people speak live
  return <video playsInline {...rest} className={joinClassNames(own, className)} />
}

type CallTrackVideoProps = Look & { readonly track: MediaStreamTrack | undefined; readonly label: string }

/** Shows a track. Its sound, if any, is played with the call's. */
export function CallTrackVideo({ track, label, ...look }: CallTrackVideoProps) {
  const video = useRef<HTMLVideoElement>(null)
  useEffect(() => {
    if (video.current) video.current.srcObject = track ? new MediaStream([track]) : null
  }, [track])
  return <CallVideo {...look} ref={video} autoPlay muted aria-label={label} />
}

const styles = stylex.create({
  video: { display: 'block', height: '100%', width: '100%' },
  cover: { objectFit: 'cover' },
  contain: { objectFit: 'contain' },
  mirrored: { scale: '-1 1' },
})
