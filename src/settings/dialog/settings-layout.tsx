import * as stylex from '@stylexjs/stylex'
import { type ReactNode, Suspense, useLayoutEffect, useRef, useState } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { MwDialogBar } from '#design/overlays/dialog-parts.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { Shield } from '#design/states/shield.tsx'
import { MwSidebar } from '#design/sidebar/sidebar.tsx'
import { paneStyles } from '#design/styles/pane-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { SearchBox } from '#src/forms/search-box.tsx'
import { searchSettings } from '../search/search-settings.ts'
import type { SettingsSearchEntry } from '../search/settings-index.ts'
import { SettingsSearchResults } from '../search/settings-search-results.tsx'
import { SettingsNavigation, SettingsPageSelect } from './settings-navigation.tsx'
import type { SettingsPageEntry } from './settings-pages.ts'

export type SettingsLayoutProps = {
  readonly pages: readonly SettingsPageEntry[]
  readonly active: string
  readonly onSelect: (page: string, anchor?: string) => void
  /** What can be searched. Without them there is no search. */
  readonly entries?: readonly SettingsSearchEntry[]
  /** The setting to land on. */
  readonly anchor?: string
  /** The page begins anew when it changes. */
  readonly contentKey?: string
  readonly children?: ReactNode
}

/** The pages to choose from, and the chosen one. */
export function SettingsLayout(props: SettingsLayoutProps) {
  const { pages, active, onSelect, entries, anchor, contentKey = `${active}/${anchor ?? ''}`, children } = props
  const [query, setQuery] = useState('')
  const isSearching = query.trim() !== ''
  const hits = entries && isSearching ? searchSettings(pages, entries, query) : []
  const select = (page: string, at?: string) => {
    setQuery('')
    onSelect(page, at)
  }
  const page = pages.find(({ id }) => id === active)

  return (
    <div {...stylex.props(styles.container)}>
      <div {...stylex.props(styles.layout)}>
        <div {...stylex.props(paneStyles.edgeEnd, styles.navigation)}>
          <MwSidebar fluid aria-label="Settings">
            {entries && (
              <div {...stylex.props(styles.search)}>
                <SearchBox
                  id="settings-search"
                  label="Search settings"
                  value={query}
                  onValueChange={setQuery}
                  onEnter={() => hits[0] && select(hits[0].page, hits[0].anchor)}
                />
              </div>
            )}
            <SettingsNavigation pages={pages} active={isSearching ? undefined : active} onSelect={id => select(id)} />
          </MwSidebar>
        </div>
        <MwDialogBar {...stylex.props(styles.bar)}>
          <SettingsPageSelect pages={pages} active={active} onSelect={id => select(id)} />
        </MwDialogBar>
        {isSearching ? (
          <main {...stylex.props(styles.main)}>
            <MwStack gap={6} {...stylex.props(styles.page)}>
              <MwHeading level="h1">Results</MwHeading>
              <SettingsSearchResults query={query} hits={hits} onSelect={select} />
            </MwStack>
          </main>
        ) : (
          <main key={contentKey} {...stylex.props(styles.main)}>
            <MwStack
              role="group"
              aria-label={page?.label}
              gap={6}
              {...stylex.props(
                styles.page,
                entrances.nudge,
                page?.wide && styles.wide,
                page?.fullWidth && styles.fullWidth,
              )}
            >
              <MwHeading level="h1">{page?.label}</MwHeading>
              <PageShield>
                <Suspense>
                  <Landing anchor={anchor}>{children}</Landing>
                </Suspense>
              </PageShield>
            </MwStack>
          </main>
        )}
      </div>
    </div>
  )
}

/** The other pages can still be reached from one that can't be shown. */
function PageShield({ children }: { readonly children: ReactNode }) {
  const [tries, setTries] = useState(0)
  return (
    <Shield revision={tries} fallback={<LoadFailed what="this page" onRetry={() => setTries(tries + 1)} />}>
      {children}
    </Shield>
  )
}

type LandingProps = { readonly anchor?: string; readonly children: ReactNode }

/** Shows the setting that was asked for, once the page's code is there. What comes later with its data isn't waited for. */
function Landing({ anchor, children }: LandingProps) {
  const content = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (!anchor) return
    const setting = content.current?.querySelector(`[data-setting="${CSS.escape(anchor)}"]`)
    setting?.scrollIntoView({ block: 'center' })
    setting?.setAttribute('data-landed', '')
  }, [anchor])
  return (
    <MwStack gap={8} ref={content}>
      {children}
    </MwStack>
  )
}

const NARROW = '@container (max-width: 39.99rem)'

const styles = stylex.create({
  container: { containerType: 'inline-size', display: 'flex', flexGrow: 1, minHeight: 0, minWidth: 0 },
  layout: {
    display: 'flex',
    flexDirection: { default: 'row', [NARROW]: 'column' },
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
  },
  navigation: {
    display: { default: 'block', [NARROW]: 'none' },
    flexShrink: 0,
    width: '16rem',
  },
  search: { paddingBlockStart: spaceTokens.size4, paddingInline: spaceTokens.size4 },
  bar: {
    display: { default: 'none', [NARROW]: 'block' },
    paddingBlock: spaceTokens.size2,
    paddingInlineStart: spaceTokens.size4,
  },
  main: {
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: { default: spaceTokens.size8, [NARROW]: spaceTokens.size4 },
    scrollbarGutter: 'stable',
  },
  page: { marginInline: 'auto', maxWidth: '40rem' },
  wide: { maxWidth: '56rem' },
  fullWidth: { maxWidth: 'none' },
})
