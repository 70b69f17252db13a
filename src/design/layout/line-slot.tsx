import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'

/** As high as one line, so that an icon in it is centred on the first line of the text beside it. */
export const LineSlot = ({ className, ...rest }: ComponentProps<'span'>) => (
  <span {...rest} className={joinClassNames(own, className)} />
)

const styles = stylex.create({
  slot: { alignItems: 'center', display: 'flex', flexShrink: 0, height: '1lh', justifyContent: 'center' },
})

const { className: own } = stylex.props(styles.slot)
