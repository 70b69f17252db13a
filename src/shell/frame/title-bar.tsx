import * as stylex from '@stylexjs/stylex'
import { IconButton } from '#design/button/icon-button.tsx'
import { type IconName } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'

type TitleBarProps = {
  readonly canGoBack?: boolean
  readonly canGoForward?: boolean
  readonly unread?: number
  readonly onBack: () => void
  readonly onForward: () => void
  readonly onSettings: () => void
}

/** The window's title bar where the system draws none. */
export function TitleBar({ canGoBack, canGoForward, unread = 0, onBack, onForward, onSettings }: TitleBarProps) {
  return (
    <header data-window-drag="" {...stylex.props(styles.bar)}>
      <div {...stylex.props(styles.content)}>
        <div {...stylex.props(styles.buttons)}>
          <TitleButton label="Back" icon="back" disabled={!canGoBack} onClick={onBack} />
          <TitleButton label="Forward" icon="chevron" disabled={!canGoForward} onClick={onForward} />
        </div>
        <div {...stylex.props(styles.title)}>
          <Text variant="compactLabel">harborloom</Text>
          {unread > 0 && (
            <SmallBadge variant="primary" aria-label={`${unread} unread`}>
              {unread}
            </SmallBadge>
          )}
        </div>
        <div {...stylex.props(styles.end)}>
          <TitleButton label="Settings" icon="settings" onClick={onSettings} />
        </div>
      </div>
    </header>
  )
}

type TitleButtonProps = {
  readonly label: string
  readonly icon: IconName
  readonly disabled?: boolean
  readonly onClick: () => void
}
const TitleButton = ({ label, icon, ...rest }: TitleButtonProps) => (
  <IconButton icon={icon} tone="muted" aria-label={label} title={label} {...rest} />
)

const styles = stylex.create({
  bar: {
    backgroundColor: colorTokens.backgroundContent,
    flexShrink: 0,
    height: dimensionTokens.heightTitleBar,
    // The system's own buttons lie beside this area.
    paddingInlineStart: 'env(titlebar-area-x, 0px)',
  },
  content: {
    alignItems: 'center',
    boxSizing: 'border-box',
    display: 'grid',
    gridTemplateColumns: '1fr auto 1fr',
    height: '100%',
    paddingInline: spaceTokens.size2,
    width: 'env(titlebar-area-width, 100%)',
  },
  buttons: { display: 'flex', gap: spaceTokens.size1 },
  end: { justifySelf: 'end' },
  title: { alignItems: 'center', display: 'flex', gap: spaceTokens.size2, userSelect: 'none' },
})
