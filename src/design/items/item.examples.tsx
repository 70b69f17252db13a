import { CollapsiblePanel } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { Avatar, MwAvatarFallback } from '../avatar/avatar.tsx'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { Badge } from '../indicators/badge.tsx'
import { MwStack } from '../layout/stacks.tsx'
import { MwItemChildren, MwItemGroup, MwItemGroupLabel } from './item-list.tsx'
import { MwItemFoldTrigger, MwItemSection } from './item-section.tsx'
import {
  Item,
  MwItemActions,
  MwItemContent,
  MwItemDescription,
  MwItemIndent,
  MwItemMedia,
  MwItemTitle,
} from './item.tsx'
import type { ComponentProps, ReactNode } from 'react'

const LONG = 'A title that is much too long for the row in which it stands, and for most others as well'

type Props = ComponentProps<typeof Item> & { readonly title: string; readonly actions?: ReactNode }
const Row = ({ title, actions, ...rest }: Props) => (
  <Item {...rest}>
    <MwItemMedia variant="icon">
      <MwIcon name="pullRequest" />
    </MwItemMedia>
    <MwItemContent>
      <MwItemTitle>
        {title}
        <Badge size="small">new</Badge>
      </MwItemTitle>
      <MwItemDescription>Opened by Mara two hours ago</MwItemDescription>
    </MwItemContent>
    {actions}
  </Item>
)
const Actions = ({ stack }: { readonly stack?: boolean }) => (
  <MwItemActions stack={stack}>
    <Button size="small" variant="secondary">
      Review
    </Button>
    <Button size="small">Merge</Button>
  </MwItemActions>
)
const pressable = { interactive: true, render: <button /> } as const

export const examples = {
  variants: (
    <MwStack>
      <Row title="Plain" actions={<MwItemActions>3 files</MwItemActions>} />
      <Row title="With a border" variant="outline" />
      <Row title="Muted" variant="muted" />
      <Row title="Selected" selected />
      <Row title={LONG} size="small" />
    </MwStack>
  ),
  pressable: (
    <MwStack>
      <Row title="At rest" {...pressable} />
      <Row title="Hovered" {...pressable} data-preview="hover" />
      <Row title="Focused" {...pressable} data-preview="focus" />
      <Row title="Disabled" {...pressable} aria-disabled="true" />
      <Row title="Muted" {...pressable} variant="muted" />
    </MwStack>
  ),
  'a list, with children': (
    <MwStack>
      <MwItemGroupLabel count={2}>Threads</MwItemGroupLabel>
      <MwItemGroup>
        <Row title="Let people leave a project" {...pressable} />
        <MwItemChildren>
          <Row title="Say who has left" />
          <Row title="Hand their work over" />
        </MwItemChildren>
        <Row title="Sort the list by date" {...pressable} />
      </MwItemGroup>
    </MwStack>
  ),
  'a bordered list': (
    <MwItemGroup variant="bordered">
      <Row title="First" {...pressable} />
      <Row title="Second" actions={<Actions />} />
      <Row title="Third" {...pressable} data-preview="focus" />
    </MwItemGroup>
  ),
  'a narrow row': (
    <div style={{ width: 360 }}>
      <Row title={LONG} actions={<Actions stack />} />
    </div>
  ),
  'long text': (
    <Item>
      <MwItemMedia variant="icon" size="tall">
        <MwIcon name="folder" />
      </MwItemMedia>
      <MwItemContent>
        <MwItemTitle wrap>{LONG}</MwItemTitle>
        <MwItemDescription wrap>{`${LONG}. `.repeat(6)}</MwItemDescription>
      </MwItemContent>
    </Item>
  ),
  'with an avatar, and a note below': (
    <div>
      <Item>
        <MwItemMedia>
          <Avatar size="medium">
            <MwAvatarFallback>ML</MwAvatarFallback>
          </Avatar>
        </MwItemMedia>
        <MwItemContent>
          <MwItemTitle>Mara Lindqvist</MwItemTitle>
        </MwItemContent>
      </Item>
      <MwItemIndent render={<p />}>She can't be removed: she owns the project.</MwItemIndent>
    </div>
  ),
  'a folded section': (
    <MwItemSection defaultOpen>
      <MwItemFoldTrigger count={1}>Archived</MwItemFoldTrigger>
      <CollapsiblePanel>
        <MwItemGroup>
          <Row title="An old thread" />
        </MwItemGroup>
      </CollapsiblePanel>
    </MwItemSection>
  ),
}
