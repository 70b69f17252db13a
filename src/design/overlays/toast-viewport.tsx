import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { ToastRegion, type ToastRegionProps, ToastRoot } from '#kit/overlays/toast/toast-parts.tsx'
import type { ToastRecord } from '#kit/overlays/toast/toast-record.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { motionStyles } from '../styles/motion-styles.ts'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { dimensionTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { ToastLayout } from './toast-layout.tsx'

type ToastViewportProps = Omit<ToastRegionProps, 'children'> & {
  readonly children?: (toast: ToastRecord) => ReactNode
}

/** Where the page's notices appear. */
export const MwToastViewport = ({ className, children = layout, ...rest }: ToastViewportProps) => (
  <ToastRegion {...rest} className={mergeClassName(region, className)}>
    {toast => <ToastRoot className={root}>{children(toast)}</ToastRoot>}
  </ToastRegion>
)

const layout = (toast: ToastRecord) => <ToastLayout toast={toast} />

const MARGIN = spaceTokens.size4
const GAP = spaceTokens.size2
const AT_TOP = ':is([data-side="top"])'
const IN_TOP_REGION = ':is([data-slot="toast-region"][data-side="top"] *)'
const MOVED_BY_OTHERS = ':is([data-starting-style], [data-swiping])'
/** The kit says how high the toasts before this one are, without the gaps between them. */
const PLACE = `calc(var(--toast-offset) + var(--toast-index) * ${GAP})`

const styles = stylex.create({
  region: {
    height: `calc(var(--toast-stack-height) + (var(--toast-count) - 1) * ${GAP})`,
    insetBlockEnd: { default: MARGIN, [AT_TOP]: 'auto' },
    insetBlockStart: { default: 'auto', [AT_TOP]: MARGIN },
    insetInlineEnd: { default: MARGIN, ':is([data-align="start"])': 'auto', ':is([data-align="center"])': 0 },
    insetInlineStart: { default: 'auto', ':is([data-align="start"])': MARGIN, ':is([data-align="center"])': 0 },
    marginInline: { default: 0, ':is([data-align="center"])': 'auto' },
    position: 'fixed',
    // The kit centres by moving the region back by half its width.
    translate: 'none',
    width: `min(${dimensionTokens.widthToast}, 100dvw - ${spaceTokens.size8})`,
  },
  root: {
    insetBlockEnd: { default: PLACE, [IN_TOP_REGION]: 'auto' },
    insetBlockStart: { default: 'auto', [IN_TOP_REGION]: PLACE },
    insetInline: 0,
    overflowWrap: 'anywhere',
    paddingBlock: spaceTokens.size2,
    paddingInlineEnd: spaceTokens.size8,
    paddingInlineStart: spaceTokens.size3,
    position: 'absolute',
    transform: 'translate(var(--toast-swipe-x, 0), var(--toast-swipe-y, 0))',
    transitionDuration: { default: motionTokens.durationStandard, [MOVED_BY_OTHERS]: '0s' },
    transitionProperty: 'opacity, transform, translate, inset-block-start, inset-block-end',
    transitionTimingFunction: motionTokens.easingStandard,
    userSelect: 'none',
  },
})

const { className: region } = stylex.props(styles.region)
const { className: root } = stylex.props(surfaceStyles.popup, motionStyles.rise, focusStyles.ring, styles.root)
