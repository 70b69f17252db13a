import type { CSSProperties } from 'react'
import type { Size } from './image-viewer-geometry.ts'

const HEADER = '2rem'
/** Paddings and borders. */
const EDGES = '4 * 0.5rem + 2px'

/** Sizes the dialog around a single picture; without one it fills the window. */
export function dialogSize(picture: Size | undefined, isWide: boolean): CSSProperties {
  const width = isWide ? '100vw - 2rem' : '100vw'
  const room = '100dvh - var(--window-bar-h, 0px)'
  const height = isWide ? `${room} - 2rem` : room
  if (!picture) return { width: `calc(${width})`, height: `calc(${height})` }
  const ratio = picture.width / picture.height
  const hugged = `min(${picture.width}px + ${EDGES}, ${width}, (${height} - ${HEADER} - (${EDGES})) * ${ratio} + ${EDGES})`
  return {
    width: isWide ? `max(${hugged}, min(22.5rem, ${width}))` : hugged,
    height: `min(${picture.height}px + ${HEADER} + ${EDGES}, (${width} - (${EDGES})) / ${ratio} + ${HEADER} + ${EDGES}, ${height})`,
  }
}
