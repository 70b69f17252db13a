import * as stylex from '@stylexjs/stylex'
import { ButtonRoot, type ButtonRootProps } from '#kit/controls/button/button-root.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { shadowTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

type JumpProps = ButtonRootProps & {
  /** Over the end of what it stands in, or above that. */
  readonly placement?: keyof typeof placements
  readonly shown?: boolean
}

/** Leads back to the newest messages. */
export function MwMessageJumpToPresent(props: JumpProps) {
  const { placement = 'inside', shown = true, className, children = 'Jump to present', ...rest } = props
  const { className: own } = stylex.props(
    typography.label,
    focusStyles.ring,
    styles.pill,
    placements[placement],
    !shown && styles.hidden,
  )
  return (
    <ButtonRoot {...rest} inert={!shown} data-shown={shown ? '' : undefined} className={mergeClassName(own, className)}>
      {typeof children === 'function' ? (
        state => (
          <>
            <MwIcon name="arrowDown" />
            {children(state)}
          </>
        )
      ) : (
        <>
          <MwIcon name="arrowDown" />
          {children}
        </>
      )}
    </ButtonRoot>
  )
}

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  pill: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundRaised,
    borderColor: { default: colorTokens.borderDefault, [HOVERED]: colorTokens.borderStrong },
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxShadow: shadowTokens.elevationMedium,
    color: colorTokens.textDefault,
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size1_5,
    height: dimensionTokens.heightMedium,
    insetInline: 0,
    marginBlock: 0,
    marginInline: 'auto',
    paddingBlock: 0,
    paddingInlineEnd: spaceTokens.size3,
    paddingInlineStart: spaceTokens.size2,
    position: 'absolute',
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'opacity, translate, visibility, border-color',
    transitionTimingFunction: motionTokens.easingStandard,
    whiteSpace: 'nowrap',
    width: 'fit-content',
    zIndex: 1,
  },
  hidden: { opacity: 0, pointerEvents: 'none', translate: `0 ${spaceTokens.size2}`, visibility: 'hidden' },
})

const placements = stylex.create({
  inside: { bottom: spaceTokens.size3 },
  above: { bottom: `calc(100% - ${spaceTokens.size2})` },
})
