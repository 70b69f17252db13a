import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '../styles/class-names.ts'
import { MwIcon, type MwIconProps } from '../icons/icon.tsx'
import { spinning } from '../styles/motion-styles.ts'

/** Something is under way; screen readers hear "Loading" unless another `aria-label` is given. */
export const Spinner = ({ className, ...rest }: Omit<MwIconProps, 'name'>) => (
  <MwIcon
    role="status"
    aria-label="Loading"
    aria-hidden={undefined}
    {...rest}
    name="spinner"
    className={joinClassNames(own, className)}
  />
)

const { className: own } = stylex.props(spinning)
