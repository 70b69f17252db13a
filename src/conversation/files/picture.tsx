import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { OnPictureContext } from './file-item-context.ts'
import { parts } from './file-item-styles.ts'
import { useReducedMotion } from './use-reduced-motion.ts'

type PictureProps = ComponentProps<'div'> & {
  readonly src: string
  /** One frame of it, for people who want it calm. */
  readonly still: string
  readonly width: number
  readonly height: number
  readonly label?: string
  readonly reduceMotion?: boolean
}

/** A picture whose children, `FileItemAction`s, lie on it. */
export function Picture(props: PictureProps) {
  const { src, still, width, height, label, reduceMotion, className, style, children, ...rest } = props
  const isStill = useReducedMotion(reduceMotion)
  const { className: own } = stylex.props(parts.picture)
  return (
    <div {...rest} className={joinClassNames(own, className)} style={{ aspectRatio: `${width} / ${height}`, ...style }}>
      <img
        src={isStill ? still : src}
        alt={label || 'Picture'}
        width={width}
        height={height}
        {...stylex.props(parts.pictureImage)}
      />
      <div {...stylex.props(parts.pictureActions)}>
        <OnPictureContext value={true}>{children}</OnPictureContext>
      </div>
    </div>
  )
}
