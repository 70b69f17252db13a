import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '../styles/class-names.ts'
import { MwIcon, type MwIconProps } from '../icons/icon.tsx'
import { spinning } from '../styles/motion-styles.ts'
import { motionTokens } from '../tokens/tokens.stylex.ts'

/** Shows in a button, or whatever else is around it, that waits for its action; not when the action is quick. */
export function MwButtonSpinner({ className, ...rest }: Omit<MwIconProps, 'name'>) {
  const { className: own } = stylex.props(spinning, styles.spinner)
  return <MwIcon {...rest} name="spinner" data-show="pending" className={joinClassNames(own, className)} />
}

const FADE_IN = `${motionTokens.durationFast} ${motionTokens.easingStandard} ${motionTokens.durationWaitDelay}`

const styles = stylex.create({
  resting: { display: { default: 'block', ':is([data-pending] *)': 'none' } },
  spinner: {
    display: { default: 'none', ':is([data-pending] *, [aria-busy="true"] *)': 'block' },
    opacity: { default: 1, '@starting-style': 0 },
    // It takes no room before it is seen, so that a quick action doesn't move the text.
    position: { default: 'static', '@starting-style': 'absolute' },
    transition: `opacity ${FADE_IN}, position 0s ${motionTokens.durationWaitDelay} allow-discrete`,
  },
})

/** For an icon in whose place the spinner shows. */
export const { className: restingIcon } = stylex.props(styles.resting)
