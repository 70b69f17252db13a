import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useState } from 'react'
import { useRouter } from '@tanstack/react-router'
import { Button, OutlineButton, QuietButton } from '#design/button/button.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Badge, SmallBadge } from '#design/indicators/badge.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwDialogDescription, MwDialogFooter, MwDialogHeader, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, MutedText, Text } from '#design/type/text.tsx'
import type { FlagInspection } from '#src/backend/flags/dev-flags.ts'
import type { FlagKey } from '#src/backend/flags/flag-catalogue.ts'
import type { MergedFlag } from '#src/backend/flags/flag-overrides.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { copyText } from '#src/forms/copy-text.ts'
import { useRouterInfo } from './router-info.ts'

type DevToolsDialogProps = {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly flags: readonly MergedFlag[]
  readonly overrideCount: number
  /** The flags were never read. */
  readonly loading: boolean
  readonly onToggle: (key: FlagKey, value: boolean) => void
  readonly onResetFlag: (key: FlagKey) => void
  readonly onResetAll: () => void
  readonly onRefresh: () => Promise<void>
  readonly shareUrl: () => string
  readonly inspect: () => FlagInspection
}

const sources = { override: 'Override', flagship: 'Flagship', default: 'Default' } as const

/** Switches features for whoever builds them, and tells where the router is. */
export function DevToolsDialog(props: DevToolsDialogProps) {
  const { open, onOpenChange, flags, overrideCount, loading, onToggle, onResetFlag, onRefresh } = props
  const [filter, setFilter] = useState('')
  const [isRefreshing, refresh] = useBusy(onRefresh)
  const router = useRouterInfo()
  const wanted = filter.trim().toLowerCase()
  const shown = flags.filter(({ label, key, surface, description }) =>
    [label, key, surface, description].some(text => text.toLowerCase().includes(wanted)),
  )
  const copyState = () => {
    const state = JSON.stringify({ ...props.inspect(), router }, null, 2)
    return copyText(state, 'Copied dev state JSON.', "Couldn't copy dev state.")
  }
  return (
    <Dialog open={open} onOpenChange={onOpenChange} data-follow-ignore="" size="wide" aria-label="Dev tools">
      <MwDialogHeader>
        <MwRow>
          <MwIcon name="tool" />
          <MwDialogTitle>Dev tools</MwDialogTitle>
          <Badge>Development</Badge>
          {overrideCount > 0 && <Badge variant="primary">{overrideCount} overridden</Badge>}
        </MwRow>
        <MwDialogDescription>
          Switch the backend’s feature flags on this computer only, and see where the router is.
        </MwDialogDescription>
      </MwDialogHeader>
      <RouterBox {...router} />
      <MwRow wrap={false}>
        <Input
          value={filter}
          onValueChange={setFilter}
          aria-label="Filter feature flags"
          placeholder="Filter flags by name, key, or surface"
        />
        <OutlineButton disabled={isRefreshing || loading} onClick={() => void refresh()}>
          {isRefreshing ? 'Refreshing…' : 'Refresh'}
        </OutlineButton>
      </MwRow>
      {shown.length === 0 ? (
        <MutedText>No flags match “{filter}”.</MutedText>
      ) : (
        <MwItemGroup>
          {shown.map(flag => (
            <Item key={flag.key}>
              <MwItemContent>
                <MwItemTitle>
                  {flag.label} <MutedText>{flag.key}</MutedText>
                </MwItemTitle>
                <MwItemDescription wrap>{flag.description}</MwItemDescription>
                <MwRow gap={1}>
                  <SmallBadge>{flag.surface}</SmallBadge>
                  <SmallBadge variant="outline">{sources[flag.source]}</SmallBadge>
                </MwRow>
              </MwItemContent>
              <MwItemActions>
                {flag.override !== undefined && <QuietButton onClick={() => onResetFlag(flag.key)}>Reset</QuietButton>}
                <Switch
                  aria-label={`Toggle ${flag.label}`}
                  checked={flag.effective}
                  onCheckedChange={checked => onToggle(flag.key, checked)}
                >
                  <MwSwitchThumb />
                </Switch>
              </MwItemActions>
            </Item>
          ))}
        </MwItemGroup>
      )}
      <MutedText as="code" variant="code">
        window.__ZUL_DEVTOOLS__.setFlag('infrastructure', true)
      </MutedText>
      <MwDialogFooter justify="between">
        <MwRow>
          <Button
            variant="secondary"
            onClick={() => copyText(props.shareUrl(), 'Copied flag link.', "Couldn't copy link.")}
          >
            <MwIcon name="copy" />
            Copy link
          </Button>
          <Button variant="secondary" onClick={copyState}>
            <MwIcon name="terminal" />
            Copy state
          </Button>
          {overrideCount > 0 && (
            <Button variant="ghost" onClick={props.onResetAll}>
              Reset all
            </Button>
          )}
        </MwRow>
        <Button onClick={() => onOpenChange(false)}>Done</Button>
      </MwDialogFooter>
    </Dialog>
  )
}

function RouterBox(info: ReturnType<typeof useRouterInfo>) {
  const router = useRouter()
  return (
    <MwStack gap={1} padding={3} {...stylex.props(styles.box)}>
      <MwRow>
        <Text variant="compactLabel">Router</Text>
        <Text>{info.routeId}</Text>
        <SmallBadge>{router.basepath === '/web' ? 'browser /web' : 'hash'}</SmallBadge>
        <SmallBadge variant="outline">{info.status}</SmallBadge>
        <QuietButton onClick={() => router.invalidate()}>Invalidate</QuietButton>
      </MwRow>
      <Line>{info.publicHref}</Line>
      <Line>{`Params: ${info.paramsText}`}</Line>
      <Line>{`Search: ${info.searchText}`}</Line>
      <Line>{`Matches: ${info.matches.join(' → ')}`}</Line>
    </MwStack>
  )
}

const Line = ({ children }: { readonly children: ReactNode }) => <Meta>{children}</Meta>

const styles = stylex.create({
  box: { backgroundColor: colorTokens.backgroundPanel, borderRadius: cornerTokens.cornerMedium },
})
