import type { ReactNode } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '../items/item.tsx'
import {
  GroupedList,
  MwGroupedListCell,
  MwGroupedListGroup,
  MwGroupedListGroupLabel,
  MwGroupedListRow,
} from './grouped-list.tsx'
import {
  MwGroupedListNested,
  MwGroupedListPanel,
  MwGroupedListToggle,
  MwGroupedListToggleRow,
} from './grouped-list-toggle.tsx'

const Maker = ({ children }: { readonly children: ReactNode }) => (
  <Item>
    <MwItemMedia variant="icon">
      <MwIcon name="bot" />
    </MwItemMedia>
    <MwItemContent>
      <MwItemTitle>{children}</MwItemTitle>
    </MwItemContent>
  </Item>
)

const Spending = () => (
  <GroupedList columns={3} growColumn={1} narrowWidth="26rem" aria-label="Spending">
    {[
      ['Threads', '███████', '71 %', '€ 12.40'],
      ['Calls', '██', '20 %', '€ 3.50'],
      ['Searches', '█', '9 %', '€ 1.60'],
    ].map(([name, meter, share, sum]) => (
      <MwGroupedListRow key={name}>
        {name}
        <MwGroupedListCell align="start" hideWhenNarrow width="8rem">
          {meter}
        </MwGroupedListCell>
        <MwGroupedListCell>{share}</MwGroupedListCell>
        <MwGroupedListCell>{sum}</MwGroupedListCell>
      </MwGroupedListRow>
    ))}
  </GroupedList>
)

export const examples = {
  'groups of rows': (
    <GroupedList columns={2} aria-label="Memory">
      <MwGroupedListGroup aria-labelledby="memory-index">
        <MwGroupedListGroupLabel id="memory-index">Index</MwGroupedListGroupLabel>
        <MwGroupedListRow interactive render={<button />} data-preview="hover">
          <Item>
            <MwItemContent>
              <MwItemTitle>What this project is about</MwItemTitle>
              <MwItemDescription>Read before each thread</MwItemDescription>
            </MwItemContent>
          </Item>
          <MwGroupedListCell hideWhenNarrow>2,100 words</MwGroupedListCell>
          <MwGroupedListCell>today</MwGroupedListCell>
        </MwGroupedListRow>
      </MwGroupedListGroup>
      <MwGroupedListGroup aria-labelledby="memory-files">
        <MwGroupedListGroupLabel id="memory-files" count={2}>
          Files
        </MwGroupedListGroupLabel>
        {['Releases', 'Names of things'].map((name, index) => (
          <MwGroupedListRow key={name} interactive render={<button />}>
            <Item>
              <MwItemContent>
                <MwItemTitle>{name}</MwItemTitle>
              </MwItemContent>
            </Item>
            <MwGroupedListCell hideWhenNarrow>{index + 3} words</MwGroupedListCell>
            <MwGroupedListCell>last week</MwGroupedListCell>
          </MwGroupedListRow>
        ))}
      </MwGroupedListGroup>
    </GroupedList>
  ),
  'groups that open': (
    <GroupedList columns={2} narrowWidth="0px" aria-label="Models">
      <MwGroupedListNested defaultOpen>
        <MwGroupedListToggleRow>
          <MwGroupedListToggle>
            <Maker>Northwind</Maker>
          </MwGroupedListToggle>
          <MwGroupedListCell align="center">2 of 3</MwGroupedListCell>
          <MwGroupedListCell align="center">all</MwGroupedListCell>
        </MwGroupedListToggleRow>
        <MwGroupedListPanel>
          {['Breeze', 'Gale'].map(name => (
            <MwGroupedListRow key={name}>
              {name}
              <MwGroupedListCell align="center">yes</MwGroupedListCell>
              <MwGroupedListCell align="center">no</MwGroupedListCell>
            </MwGroupedListRow>
          ))}
        </MwGroupedListPanel>
      </MwGroupedListNested>
      <MwGroupedListNested>
        <MwGroupedListToggle>
          <Maker>Southbank</Maker>
        </MwGroupedListToggle>
        <MwGroupedListPanel>
          <MwGroupedListRow>Tide</MwGroupedListRow>
        </MwGroupedListPanel>
      </MwGroupedListNested>
    </GroupedList>
  ),
  'one column grows': <Spending />,
  'the same, narrow': (
    <div style={{ width: 300 }}>
      <Spending />
    </div>
  ),
}
