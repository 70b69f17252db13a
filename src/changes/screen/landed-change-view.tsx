import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwDiffStat } from '#design/code/diff.tsx'
import {
  MwShellScrollArea,
  MwShellScrollbar,
  MwShellScrollThumb,
  MwShellScrollViewport,
} from '#design/frame/shell-scroll.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from '#design/indicators/status-pill.tsx'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText, Text } from '#design/type/text.tsx'
import { ScrollAreaContent } from '#kit/scrolling/scroll-area/scroll-area-parts.tsx'
import { useNow } from '#src/backend/clocks.ts'
import { commitLinks } from '../record/commit-links.ts'
import type { ChangeCheck, IncidentNote, LandedRecord, TriageNote } from '../record/landed-record.ts'
import { buildReadingGuide } from '../record/reading-guide.ts'
import { shortAge } from '../trail/trail-ages.ts'
import { crumbStyles, type HeaderAction, type HeaderLink, TrailHeader } from '../trail/trail-header.tsx'
import { changeVerdict } from './change-verdict.ts'
import { ChecksTab } from './checks-tab.tsx'
import { GuideTab } from './guide-tab.tsx'
import { OverviewTab } from './overview-tab.tsx'

type LandedChangeViewProps = {
  readonly record: LandedRecord
  readonly projectName?: string | undefined
  readonly authorName: (id: string) => string
  readonly validations?: readonly ChangeCheck[]
  readonly triageNote?: TriageNote | undefined
  readonly incident?: IncidentNote | undefined
  readonly worthKnowing?: readonly string[] | undefined
  readonly watchBotName?: string | undefined
  readonly onOpenSidechat?: (() => void) | undefined
  readonly onAddWatchBot?: (() => void) | undefined
  readonly addingWatchBot?: boolean
  readonly onOpenThread?: (() => void) | undefined
  readonly onRevert?: (() => unknown) | undefined
  readonly onBack?: (() => void) | undefined
  readonly backLabel?: string | undefined
  readonly onToggleList?: (() => void) | undefined
  readonly listOpen?: boolean
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
}

const tabs = ['overview', 'guide', 'checks'] as const
type Tab = (typeof tabs)[number]

/** One landed change: what it is about, a guide through its files, and how it was checked. */
export function LandedChangeView(props: LandedChangeViewProps) {
  const { record, authorName, validations = [], triageNote, incident, worthKnowing } = props
  const guide = useMemo(() => buildReadingGuide(record), [record])
  const [tab, setTab] = useState<Tab>('guide')
  const regionRef = useRef<HTMLDivElement>(null)
  /** How far each tab was read. */
  const places = useRef<Partial<Record<Tab, number>>>({})
  useLayoutEffect(() => {
    regionRef.current?.scrollTo({ top: places.current[tab] ?? 0 })
  }, [tab])
  const verdict = changeVerdict(record, validations)
  const links = commitLinks(record.url, record.revision)
  const age = shortAge(record.at, useNow(30_000))
  const passed = validations.filter(({ status }) => status === 'passed').length

  return (
    <div {...stylex.props(styles.view)}>
      <TrailHeader
        start={<HeaderStart {...props} />}
        crumb={<Crumb {...props} additions={guide.totalAdditions} deletions={guide.totalDeletions} />}
        actions={headerActions(props)}
        links={headerLinks(links)}
        trailing={props.trailing}
      />
      <Tabs
        flush
        value={tab}
        onValueChange={value => {
          places.current[tab] = regionRef.current?.scrollTop ?? 0
          setTab(before => tabs.find(known => known === value) ?? before)
        }}
        {...stylex.props(styles.tabs)}
      >
        <div {...stylex.props(styles.bar)}>
          <MwTabsList followHover size="small" aria-label="Change trail views">
            <MwTabsTab value="overview">Overview</MwTabsTab>
            <MwTabsTab value="guide">Guide</MwTabsTab>
            <MwTabsTab value="checks">
              {validations.length > 0 ? `Checks · ${passed}/${validations.length}` : 'Checks'}
            </MwTabsTab>
          </MwTabsList>
          <StatusPill>
            <MwStatusPillDot tone={verdict.pill} />
            <MwStatusPillText>{verdict.words}</MwStatusPillText>
          </StatusPill>
        </div>
        <MwShellScrollArea {...stylex.props(styles.area)}>
          <MwShellScrollViewport ref={regionRef} role="region" aria-label="Guided change content" tabIndex={0}>
            <ScrollAreaContent {...stylex.props(styles.content)}>
              <MwTabsPanel value="overview">
                <OverviewTab
                  {...{ record, guide, authorName, age, links, validations, triageNote, incident, worthKnowing }}
                  status={verdict.words}
                />
              </MwTabsPanel>
              <MwTabsPanel value="guide" keepMounted>
                <GuideTab {...{ record, guide, age, verdict, regionRef }} author={authorName(record.by)} />
              </MwTabsPanel>
              <MwTabsPanel value="checks">
                <ChecksTab validations={validations} reviews={record.reviews} authorName={authorName} />
              </MwTabsPanel>
            </ScrollAreaContent>
          </MwShellScrollViewport>
          <MwShellScrollbar>
            <MwShellScrollThumb />
          </MwShellScrollbar>
        </MwShellScrollArea>
      </Tabs>
    </div>
  )
}

const HeaderStart = ({ leading, onBack, backLabel = 'Back', onToggleList, listOpen }: LandedChangeViewProps) => (
  <>
    {leading}
    {onBack && (
      <QuietButton onClick={onBack}>
        <MwIcon name="back" />
        {backLabel}
      </QuietButton>
    )}
    {onToggleList && (
      <IconButton
        icon="sidebar"
        aria-label="All changes"
        title="All changes"
        aria-pressed={listOpen}
        onClick={onToggleList}
      />
    )}
  </>
)

type CrumbProps = LandedChangeViewProps & { readonly additions: number; readonly deletions: number }

const Crumb = ({ record, projectName, additions, deletions }: CrumbProps) => (
  <>
    <MwIcon name="commit" size="small" />
    {projectName && <MutedText {...stylex.props(crumbStyles.title)}>{projectName} ›</MutedText>}
    <Text {...stylex.props(record.key === record.id ? crumbStyles.title : crumbStyles.fixed)}>{record.key}</Text>
    <Text variant="title" title={record.title} {...stylex.props(crumbStyles.title)}>
      {record.title}
    </Text>
    {additions + deletions > 0 && (
      <span {...stylex.props(crumbStyles.counts)}>
        <MwDiffStat additions={additions} deletions={deletions} />
      </span>
    )}
  </>
)

function headerActions(props: LandedChangeViewProps): HeaderAction[] {
  const { record, watchBotName, onOpenSidechat, onAddWatchBot, addingWatchBot = false, onOpenThread, onRevert } = props
  const actions: HeaderAction[] = []
  if (onOpenSidechat) {
    const label = watchBotName ? `Chat with ${watchBotName}` : 'Sidechat'
    actions.push({ key: 'chat', label, icon: 'message', onClick: onOpenSidechat })
  } else if (onAddWatchBot) {
    const label = addingWatchBot ? 'Adding Reviewer…' : 'Add Reviewer'
    actions.push({ key: 'add', label, icon: 'bot', onClick: onAddWatchBot, disabled: addingWatchBot })
  }
  if (onOpenThread) actions.push({ key: 'thread', label: 'Thread', icon: 'thread', onClick: onOpenThread })
  if (onRevert && record.status !== 'reverted') {
    actions.push({
      key: 'revert',
      label: 'Revert',
      icon: 'reply',
      onClick: onRevert,
      variant: 'outline',
      primary: true,
      confirm: `Takes “${record.title}” back on main`,
    })
  }
  return actions
}

function headerLinks({ pullRequest, commitUrl, commitLabel }: ReturnType<typeof commitLinks>): HeaderLink[] {
  const links: HeaderLink[] = []
  if (pullRequest) links.push({ key: 'pull request', label: pullRequest.label, href: pullRequest.url })
  if (commitLabel) links.push({ key: 'commit', label: commitLabel, ...(commitUrl && { href: commitUrl }) })
  return links
}

const styles = stylex.create({
  view: { display: 'flex', flexDirection: 'column', height: '100%', minHeight: 0, minWidth: 0 },
  tabs: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, gap: 0, minHeight: 0 },
  bar: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size3,
    justifyContent: 'space-between',
    paddingBlock: spaceTokens.size2,
    paddingInline: spaceTokens.size4,
  },
  area: { borderRadius: 0, flexBasis: 0, flexGrow: 1, minHeight: 0 },
  content: {
    boxSizing: 'border-box',
    marginInline: 'auto',
    maxWidth: dimensionTokens.widthDialogLarge,
    paddingBlock: spaceTokens.size4,
    paddingInline: spaceTokens.size4,
  },
})
