import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useEffect, useState } from 'react'
import { Link } from '@tanstack/react-router'
import { Button } from '#design/button/button.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, MutedText, Text } from '#design/type/text.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { useNow } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { lookUp } from '#src/lib/look-up.ts'
import { dateFormat } from '#src/lib/time/date-format.ts'
import { type ActivityBot, type ActivityDecision, type AgentActivity, readActivity } from './agent-activity.ts'
import { copyText } from '#src/forms/copy-text.ts'

const REFRESH_MS = 3000

/** Shows what the person's bots are up to. */
export function DevWindow() {
  const [isLive, setLive] = useState(true)
  const { activity, hasFailed } = useActivity(isLive)
  const now = useNow(REFRESH_MS, isLive)
  const copy = () => copyText(JSON.stringify(activity, null, 2), 'Copied as JSON', "Couldn't copy.")
  const status = hasFailed
    ? "Can't load"
    : activity
      ? `${activity.bots.length} bots · updated ${exactTime().format(now)}`
      : 'Loading…'
  return (
    <main {...stylex.props(styles.window)}>
      <header data-window-drag="" {...stylex.props(hairlines.below, styles.header)}>
        <ButtonRoot render={<Link to="/" />}>← Back</ButtonRoot>
        <MwHeading level="h1">Agent activity</MwHeading>
        <MutedText role="status" {...stylex.props(styles.grows)}>
          {status}
        </MutedText>
        <Button variant="secondary" size="small" onClick={() => setLive(!isLive)}>
          {isLive ? 'Pause' : 'Resume'}
        </Button>
        <Button variant="secondary" size="small" disabled={!activity} onClick={copy}>
          Copy JSON
        </Button>
      </header>
      {activity && <Activity {...activity} />}
    </main>
  )
}

/** Reads it again and again while it is live. What was read last stays when that fails. */
function useActivity(isLive: boolean) {
  const { client } = useModulesConnection()
  const [activity, setActivity] = useState<AgentActivity>()
  const [hasFailed, setFailed] = useState(false)
  useEffect(() => {
    if (!isLive) return undefined
    const load = () =>
      readActivity(client).then(
        next => {
          setActivity(next)
          setFailed(false)
        },
        () => setFailed(true),
      )
    void load()
    const timer = setInterval(() => void load(), REFRESH_MS)
    return () => clearInterval(timer)
  }, [isLive, client])
  return { activity, hasFailed }
}

const exactTime = dateFormat({ hour: '2-digit', minute: '2-digit', second: '2-digit' })

function Activity({ bots, turns, decisions }: AgentActivity) {
  const nothing = <MutedText>Nothing yet.</MutedText>
  return (
    <Tabs defaultValue="between" {...stylex.props(styles.content)}>
      <MwTabsList aria-label="Activity">
        <MwTabsTab value="between">{`Bot to bot (${turns.length})`}</MwTabsTab>
        <MwTabsTab value="turns">{`Turns and tools (${turns.length})`}</MwTabsTab>
        <MwTabsTab value="decisions">{`Decisions (${decisions.length})`}</MwTabsTab>
        <MwTabsTab value="bots">Coordinators and threads</MwTabsTab>
      </MwTabsList>
      <MwTabsPanel value="between">{nothing}</MwTabsPanel>
      <MwTabsPanel value="turns">{nothing}</MwTabsPanel>
      <MwTabsPanel value="decisions">
        <MwItemGroup>
          {decisions.map(decision => (
            <Decision key={`${decision.where} ${decision.message_id} ${decision.at}`} decision={decision} />
          ))}
        </MwItemGroup>
      </MwTabsPanel>
      <MwTabsPanel value="bots">
        <MwItemGroup>
          {bots
            .filter(({ lead }) => lead === null)
            .flatMap(bot => [
              <BotRow key={bot.key} bot={bot} />,
              ...bots.filter(({ lead }) => lead === bot.name).map(own => <BotRow key={own.key} bot={own} isLed />),
            ])}
        </MwItemGroup>
      </MwTabsPanel>
    </Tabs>
  )
}

const tones: Readonly<Record<string, 'destructive' | 'primary'>> = {
  error: 'destructive',
  canceled: 'destructive',
  done: 'primary',
  say: 'primary',
}
const percent = (fraction: number) => `${Math.round(fraction * 100)}%`

const Decision = ({ decision }: { readonly decision: ActivityDecision }) => (
  <Row
    title={`${exactTime().format(decision.at)} ${decision.why} in #${decision.where}`}
    note={[decision.model, decision.emoji].filter(Boolean).join(' · ')}
  >
    {decision.error && (
      <Text role="alert" variant="metadata" {...stylex.props(styles.failed)}>
        {decision.error}
      </Text>
    )}
    {decision.bots.map(({ key, name, quiet, react, say, annoyance, outcome }) => (
      <MwRow key={key}>
        <Text variant="compactLabel">{name}</Text>
        <Meta>
          {`quiet ${percent(quiet)} react ${percent(react)} say ${percent(say)} annoyance ${percent(annoyance)}`}
        </Meta>
        <SmallBadge variant={lookUp(tones, outcome) ?? 'secondary'}>{outcome}</SmallBadge>
      </MwRow>
    ))}
  </Row>
)

function BotRow({ bot, isLed = false }: { readonly bot: ActivityBot; readonly isLed?: boolean }) {
  const { name, role, where, model, paused, ready, owes_report: owes } = bot
  const notes = [`#${where}`, model, paused && 'paused', !ready && 'not ready', owes && 'owes its lead a report']
  return (
    <Row
      isIndented={isLed}
      title={
        <>
          {name} <SmallBadge>{role}</SmallBadge>
        </>
      }
      note={notes.filter(Boolean).join(' · ')}
    />
  )
}

type RowProps = {
  readonly title: ReactNode
  readonly note: string
  readonly isIndented?: boolean
  readonly children?: ReactNode
}

const Row = ({ title, note, isIndented = false, children }: RowProps) => (
  <Item className={isIndented ? indented : undefined}>
    <MwItemContent>
      <MwItemTitle>{title}</MwItemTitle>
      <MwItemDescription>{note}</MwItemDescription>
      <MwStack gap={1}>{children}</MwStack>
    </MwItemContent>
  </Item>
)

const styles = stylex.create({
  window: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, minHeight: 0 },
  header: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size3,
    padding: spaceTokens.size3,
  },
  grows: { flexGrow: 1 },
  content: { overflowY: 'auto', padding: spaceTokens.size4 },
  indented: { marginInlineStart: spaceTokens.size6 },
  failed: { color: colorTokens.textDestructive },
})
const { className: indented } = stylex.props(styles.indented)
