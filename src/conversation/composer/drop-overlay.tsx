import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { materialTokens } from '#design/tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'

type OverlayProps = { readonly open: boolean; readonly title: string; readonly description?: string }

/** Says, over the whole pane, what becomes of the files that are dragged over it. */
export const DropOverlay = ({ open, title, description }: OverlayProps) => (
  <Presence>
    {open && (
      <PresenceItem key="drop" preset="fade" {...stylex.props(styles.overlay)}>
        <MwIcon name="upload" size="large" />
        <span className={heading}>{title}</span>
        {description && <span className={details}>{description}</span>}
      </PresenceItem>
    )}
  </Presence>
)

const styles = stylex.create({
  overlay: {
    alignItems: 'center',
    backdropFilter: materialTokens.filterOverlay,
    backgroundColor: materialTokens.surfaceOverlay,
    borderColor: colorTokens.borderAccent,
    borderRadius: cornerTokens.cornerExtraLarge,
    borderStyle: 'dashed',
    borderWidth: 2,
    color: colorTokens.textDefault,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    inset: spaceTokens.size3,
    justifyContent: 'center',
    padding: spaceTokens.size4,
    pointerEvents: 'none',
    position: 'absolute',
    textAlign: 'center',
    zIndex: 3,
  },
  details: { color: colorTokens.textMuted },
})
const { className: heading } = stylex.props(typography.title)
const { className: details } = stylex.props(typography.metadata, styles.details)
