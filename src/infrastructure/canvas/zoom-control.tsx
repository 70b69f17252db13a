import * as stylex from '@stylexjs/stylex'
import { useReactFlow, useStore } from '@xyflow/react'
import { IconButton } from '#design/button/icon-button.tsx'
import { type IconName } from '#design/icons/icon.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { MAX_ZOOM, MIN_ZOOM } from './canvas-viewport.ts'

type ZoomControlProps = {
  /** The person decides now where to look. */
  readonly onTakeOver: () => void
  readonly onFit: () => void
}

export function ZoomControl({ onTakeOver, onFit }: ZoomControlProps) {
  const zoom = useStore(({ transform }) => transform[2])
  const { zoomIn, zoomOut } = useReactFlow()
  const step = (way: typeof zoomIn) => () => {
    onTakeOver()
    void way()
  }
  return (
    <div className={`infra-zoom ${control}`}>
      <ZoomButton label="Zoom out" icon="minus" disabled={zoom <= MIN_ZOOM} onClick={step(zoomOut)} />
      <Text variant="caption" {...stylex.props(styles.percent)}>
        {Math.round(zoom * 100)}%
      </Text>
      <ZoomButton label="Zoom in" icon="plus" disabled={zoom >= MAX_ZOOM} onClick={step(zoomIn)} />
      <ZoomButton label="Fit graph" icon="inspect" onClick={onFit} />
    </div>
  )
}

type ZoomButtonProps = {
  readonly label: string
  readonly icon: IconName
  readonly disabled?: boolean
  readonly onClick: () => void
}

const ZoomButton = ({ label, icon, ...rest }: ZoomButtonProps) => (
  <IconButton icon={icon} iconSize="small" {...rest} aria-label={label} title={label} />
)

const styles = stylex.create({
  control: {
    alignItems: 'center',
    // Its edge is a shadow, which forced colours take away.
    borderStyle: { default: 'none', '@media (forced-colors: active)': 'solid' },
    borderWidth: strokeTokens.widthHairline,
    display: 'flex',
    insetBlockEnd: spaceTokens.size3,
    insetInlineEnd: spaceTokens.size3,
    padding: spaceTokens.size0_5,
    position: 'absolute',
    zIndex: 5,
  },
  percent: { minWidth: '5ch', textAlign: 'center' },
})

const { className: control } = stylex.props(surfaceStyles.card, styles.control)
