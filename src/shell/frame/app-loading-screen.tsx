import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwShellCard, MwShellRow } from '#design/frame/shell-panes.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { hairlines } from '#design/styles/hairlines.ts'
import { paneStyles } from '#design/styles/pane-styles.ts'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { usePreferences } from '#src/host/preferences/preferences.ts'
import { MessageSkeleton } from '#src/conversation/message-row/message-skeleton.tsx'
import { panelSizes, useWindowWidth } from '../sidebar/panel-sizes.ts'

/** The workspace's outline, for as long as nobody knows what belongs into it: each part stands where it will be. */
export function AppLoadingScreen() {
  const { panelWidths, showMembers } = usePreferences()
  const { navigation, members } = panelSizes(useWindowWidth(), panelWidths, true)
  return (
    <div
      role="status"
      aria-label="Loading harborloom"
      data-window-top=""
      {...stylex.props(entrances.fade, afterSteps(8), styles.screen)}
    >
      <MwShellRow>
        <div {...stylex.props(styles.side, styles.besideCard)} style={{ width: navigation.width }}>
          <Header length="medium" />
          <MwStack gap={6} padding={4} grow>
            <Line length="short" />
            <Line length="medium" />
            <Line length="short" />
            <Line length="medium" />
            <Line length="short" />
          </MwStack>
          <Person lines={['short', 'short']} />
        </div>
        <MwShellCard>
          {/* The keys of whoever was writing rest here, and press nothing. */}
          <MwStack as="main" grow>
            <Header length="medium" />
            <MwStack grow aria-hidden="true" {...stylex.props(styles.clipped)}>
              <MessageSkeleton />
            </MwStack>
            <MwStack padding={4}>
              <Skeleton variant="block" />
            </MwStack>
          </MwStack>
          {showMembers && (
            <div {...stylex.props(styles.side, paneStyles.edgeStart, styles.members)} style={{ width: members.width }}>
              <MwStack gap={2} padding={4}>
                <Line length="short" />
              </MwStack>
              <Person lines={['short']} />
              <Person lines={['medium']} />
              <Person lines={['short']} />
            </div>
          )}
        </MwShellCard>
      </MwShellRow>
    </div>
  )
}

type Length = ComponentProps<typeof Skeleton>['length']

const Line = ({ length }: { readonly length: Length }) => <Skeleton length={length} />

const Header = ({ length }: { readonly length: Length }) => (
  <div {...stylex.props(hairlines.below, styles.header)}>
    <Line length={length} />
  </div>
)

const Person = ({ lines }: { readonly lines: readonly Length[] }) => (
  <MwRow gap={3} padding={4} wrap={false}>
    <Skeleton variant="avatar" />
    <MwStack gap={2}>
      {lines.map((length, index) => (
        <Line key={index} length={length} />
      ))}
    </MwStack>
  </MwRow>
)

const NARROW = '@media (max-width: 48rem)'
const COMPACT = '@media (max-width: 1100px)'

const styles = stylex.create({
  screen: { flexBasis: 0, flexGrow: 1, minHeight: 0, padding: spaceTokens.size1_5 },
  side: { flexDirection: 'column', flexShrink: 0, minHeight: 0, minWidth: '12.5rem', overflow: 'hidden' },
  besideCard: { display: { default: 'flex', [NARROW]: 'none' }, marginInlineEnd: spaceTokens.size1_5 },
  members: {
    display: { default: 'flex', [COMPACT]: 'none' },
  },
  header: {
    alignItems: 'center',
    boxSizing: 'border-box',
    display: 'flex',
    flexShrink: 0,
    height: dimensionTokens.heightPaneHeader,
    paddingInline: spaceTokens.size4,
  },
  clipped: { overflow: 'hidden' },
})
