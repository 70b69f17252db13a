import { MwIcon } from '../icons/icon.tsx'
import { Badge } from '../indicators/badge.tsx'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from './tabs.tsx'
import type { ComponentProps } from 'react'

type Props = ComponentProps<typeof MwTabsList> & Pick<ComponentProps<typeof Tabs>, 'orientation' | 'gap'>

const VALUES = ['Mentions', 'Unreads', 'Attention', 'Archive']

const Inbox = ({ orientation, gap, ...list }: Props) => (
  <Tabs defaultValue="Unreads" orientation={orientation} gap={gap}>
    <MwTabsList aria-label="Show" {...list}>
      {VALUES.map(value => (
        <MwTabsTab key={value} value={value} disabled={value === 'Archive'}>
          {value}
        </MwTabsTab>
      ))}
    </MwTabsList>
    {VALUES.map(value => (
      <MwTabsPanel key={value} value={value}>
        {value} of the last week
      </MwTabsPanel>
    ))}
  </Tabs>
)

export const examples = {
  segmented: <Inbox />,
  'small, following the pointer': <Inbox size="small" followHover />,
  'sharing the width': <Inbox fill />,
  underline: <Inbox variant="underline" gap={4} />,
  'segmented, vertical': <Inbox orientation="vertical" />,
  'underline, vertical': <Inbox variant="underline" orientation="vertical" />,
  'too narrow for its tabs': (
    <div style={{ width: 200 }}>
      <Inbox />
      <Inbox variant="underline" />
    </div>
  ),
  'with icons and counts, hovered and focused': (
    <Tabs defaultValue="a">
      <MwTabsList aria-label="View">
        <MwTabsTab value="a">
          <MwIcon name="image" />
          Pictures
          <Badge>3</Badge>
        </MwTabsTab>
        <MwTabsTab value="b" data-preview="hover">
          Hovered
        </MwTabsTab>
        <MwTabsTab value="c" data-preview="focus">
          Focused
        </MwTabsTab>
      </MwTabsList>
      <MwTabsPanel value="a">Three pictures</MwTabsPanel>
    </Tabs>
  ),
}
