import * as stylex from '@stylexjs/stylex'
import {
  Select,
  MwSelectContent,
  MwSelectGroupLabel,
  MwSelectItem,
  MwSelectTrigger,
  MwSelectValue,
} from '#design/choices/select.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import {
  MwSidebarMenu,
  MwSidebarMenuButton,
  MwSidebarMenuDescription,
  MwSidebarMenuText,
} from '#design/sidebar/sidebar-menu.tsx'
import { MwSidebar, MwSidebarGroup, MwSidebarGroupLabel, MwSidebarNav } from '#design/sidebar/sidebar.tsx'
import { colorTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { SelectGroup } from '#kit/menus/select/select-parts.tsx'
import { DATA, distinctNames, type NavigationGroup } from './view-navigation-groups.ts'

const GRAPH = '@graph'

type NavigationProps = {
  readonly groups: readonly NavigationGroup[]
  /** What is open; nothing for the graph. */
  readonly current: string | undefined
  readonly onOpen: (target: string | undefined) => void
  readonly onOpenResource: (nodeId: string) => void
}

/** The ways through a project's infrastructure: a column where there is room for one, else a list that opens. */
export function ViewsNavigation({ groups, current, onOpen, onOpenResource }: NavigationProps) {
  const names = distinctNames(groups)
  const open = (id: string) => {
    if (id === GRAPH) onOpen(undefined)
    else if (id.startsWith(DATA)) onOpenResource(id.slice(DATA.length))
    else onOpen(id)
  }
  const parts = { groups, names, current: current ?? GRAPH, onOpen: open }
  return (
    <>
      <div {...stylex.props(styles.side)}>
        <SideNavigation {...parts} />
      </div>
      <div {...stylex.props(styles.compact)}>
        <ViewsNavigationSelect {...parts} />
      </div>
    </>
  )
}

type PartsProps = Pick<NavigationProps, 'groups'> & {
  readonly names: ReadonlyMap<string, string>
  readonly current: string
  readonly onOpen: (id: string) => void
}

const SideNavigation = ({ groups, names, current, onOpen }: PartsProps) => (
  <MwSidebar fluid>
    <MwSidebarNav aria-label="Infrastructure navigation">
      <MwSidebarMenu>
        <MwSidebarMenuItem>
          <MwSidebarMenuButton
            isActive={current === GRAPH}
            aria-current={current === GRAPH ? 'page' : undefined}
            onClick={() => onOpen(GRAPH)}
          >
            <MwIcon name="share" /> Graph
          </MwSidebarMenuButton>
        </MwSidebarMenuItem>
      </MwSidebarMenu>
      {groups.map(({ id, title, items }) => (
        <MwSidebarGroup key={id} role="group" aria-label={title}>
          <MwSidebarGroupLabel>{title}</MwSidebarGroupLabel>
          <MwSidebarMenu>
            {items.map(item => (
              <MwSidebarMenuItem key={item.id}>
                <MwSidebarMenuButton
                  isActive={item.id === current}
                  aria-current={item.id === current ? 'page' : undefined}
                  aria-label={names.get(item.id)}
                  title={item.tooltip}
                  onClick={() => onOpen(item.id)}
                >
                  <MwIcon name={item.icon} />
                  <MwSidebarMenuText>
                    {item.title}
                    {item.secondary && <MwSidebarMenuDescription>{item.secondary}</MwSidebarMenuDescription>}
                  </MwSidebarMenuText>
                </MwSidebarMenuButton>
              </MwSidebarMenuItem>
            ))}
          </MwSidebarMenu>
        </MwSidebarGroup>
      ))}
    </MwSidebarNav>
  </MwSidebar>
)

/** What is open needn't be a place of the list, such as a view that is still to be made. */
const ViewsNavigationSelect = ({ groups, names, current, onOpen }: PartsProps) => (
  <Select
    value={current === GRAPH || names.has(current) ? current : null}
    onValueChange={id => id !== null && onOpen(id)}
  >
    <MwSelectTrigger aria-label="Infrastructure view">
      <MwSelectValue placeholder="Choose a view" />
    </MwSelectTrigger>
    <MwSelectContent>
      <MwSelectItem value={GRAPH}>Graph</MwSelectItem>
      {groups.map(({ id, title, items }) => (
        <SelectGroup key={id}>
          <MwSelectGroupLabel>{title}</MwSelectGroupLabel>
          {items.map(item => (
            <MwSelectItem key={item.id} value={item.id}>
              {names.get(item.id)}
            </MwSelectItem>
          ))}
        </SelectGroup>
      ))}
    </MwSelectContent>
  </Select>
)

const WIDE = '@container infra-views (min-width: 64rem)'

const styles = stylex.create({
  side: {
    borderColor: colorTokens.borderDefault,
    borderInlineEndStyle: 'solid',
    borderInlineEndWidth: strokeTokens.widthHairline,
    display: { default: 'none', [WIDE]: 'flex' },
    flexShrink: 0,
    width: '15rem',
  },
  compact: {
    display: { default: 'block', [WIDE]: 'none' },
    paddingBlockStart: spaceTokens.size3,
    paddingInline: spaceTokens.size4,
  },
})
