import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { colorTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'

type InspectorProps = { readonly 'aria-label': string; readonly children: ReactNode }

/** The panel beside the graph that tells about one thing of it. What is changed in it is stored at once. */
export const Inspector = ({ children, ...rest }: InspectorProps) => (
  <aside {...rest} data-follow-ignore="" className={`infra-inspector ${panel}`}>
    {children}
  </aside>
)

type HeaderProps = {
  readonly icon?: IconName
  readonly title: string
  readonly subtitle?: string
  readonly closeLabel: string
  readonly onClose: () => void
}

export const InspectorHeader = ({ icon, title, subtitle, closeLabel, onClose }: HeaderProps) => (
  <header {...stylex.props(styles.header)}>
    {icon && <MwIcon name={icon} />}
    <div {...stylex.props(styles.titles)}>
      <Text as="h2" variant="title">
        {title}
      </Text>
      {subtitle && <Meta as="p">{subtitle}</Meta>}
    </div>
    <IconButton icon="close" iconSize="small" aria-label={closeLabel} onClick={onClose} />
  </header>
)

const NARROW = '@container infra-stage (max-width: 30rem)'

const styles = stylex.create({
  panel: {
    backgroundColor: colorTokens.backgroundContent,
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: { default: 'solid', [NARROW]: 'none' },
    borderInlineStartWidth: strokeTokens.widthHairline,
    boxSizing: 'border-box',
    display: 'flex',
    flexDirection: 'column',
    flexShrink: 0,
    gap: spaceTokens.size4,
    // Where there is no room beside the graph, it lies over it.
    inset: { default: 'auto', [NARROW]: 0 },
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size4,
    position: { default: 'relative', [NARROW]: 'absolute' },
    width: { default: 'min(22rem, 50%)', [NARROW]: '100%' },
    zIndex: 6,
  },
  header: { alignItems: 'center', display: 'flex', gap: spaceTokens.size2 },
  titles: { flexGrow: 1, minWidth: 0 },
})

const { className: panel } = stylex.props(styles.panel)
