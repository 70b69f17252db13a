import * as stylex from '@stylexjs/stylex'
import {
  SliderControl,
  SliderIndicator,
  SliderRoot,
  SliderThumb,
  SliderTrack,
} from '#kit/controls/slider/slider-parts.tsx'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { shadowTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

/** Picks a number. It holds a control with a track, and in that an indicator and a thumb. */
export const Slider = styled(SliderRoot, () => stylex.props(styles.root))
export const MwSliderControl = styled(SliderControl, () => stylex.props(styles.control))
export const MwSliderTrack = styled(SliderTrack, () => stylex.props(styles.track))
/** The part of the track up to the value. */
export const MwSliderIndicator = styled(SliderIndicator, () => stylex.props(styles.indicator))
export const MwSliderThumb = styled(SliderThumb, () => stylex.props(focusStyles.within, styles.thumb))

const THUMB = '1rem'
const VERTICAL = ':is([data-orientation="vertical"])'
const DRAGGED = ':is([data-dragging])'
const HOVERED = ':is(:hover, [data-preview~="hover"]):not([data-disabled], [data-dragging])'

const styles = stylex.create({
  root: { minWidth: 0, opacity: { default: 1, ':is([data-disabled])': opacityTokens.contentDisabled } },
  control: {
    alignItems: 'center',
    display: 'flex',
    height: { default: dimensionTokens.heightLarge, [VERTICAL]: dimensionTokens.widthSidebar },
    justifyContent: 'center',
    width: { default: '100%', [VERTICAL]: dimensionTokens.heightLarge },
  },
  track: {
    backgroundColor: colorTokens.backgroundTrack,
    borderRadius: cornerTokens.cornerFull,
    height: { default: dimensionTokens.heightTrack, [VERTICAL]: '100%' },
    // Shows where the page's colours don't.
    outlineColor: 'transparent',
    outlineStyle: 'solid',
    outlineWidth: strokeTokens.widthHairline,
    width: { default: '100%', [VERTICAL]: dimensionTokens.heightTrack },
  },
  indicator: {
    backgroundColor: { default: colorTokens.backgroundStrong, '@media (forced-colors: active)': 'CanvasText' },
    borderRadius: cornerTokens.cornerFull,
  },
  thumb: {
    backgroundColor: colorTokens.backgroundThumbChecked,
    borderColor: { default: colorTokens.borderInput, [DRAGGED]: colorTokens.backgroundStrong },
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'solid',
    borderWidth: { default: strokeTokens.widthHairline, [DRAGGED]: strokeTokens.widthOutline },
    boxShadow: shadowTokens.elevationSmall,
    height: THUMB,
    scale: { default: 1, [HOVERED]: 1.1, [DRAGGED]: 1.15 },
    transitionDuration: `${motionTokens.durationFast}, ${motionTokens.durationEmphasis}`,
    transitionProperty: 'border-color, scale',
    transitionTimingFunction: `${motionTokens.easingStandard}, ${motionTokens.easingSpring}`,
    width: THUMB,
  },
})
