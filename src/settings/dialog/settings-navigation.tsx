import * as stylex from '@stylexjs/stylex'
import { SelectGroup } from '#kit/menus/select/select-parts.tsx'
import { MwSelectContent, MwSelectGroupLabel, MwSelectItem, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwSidebarMenuChildren } from '#design/sidebar/sidebar-menu-children.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import { MwSidebarMenu, MwSidebarMenuButton } from '#design/sidebar/sidebar-menu.tsx'
import { MwSidebarGroup, MwSidebarGroupLabel, MwSidebarNav } from '#design/sidebar/sidebar.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { type SettingsPageEntry, type SettingsPageGroup, settingsPageGroups } from './settings-pages.ts'

type NavigationProps = {
  readonly pages: readonly SettingsPageEntry[]
  /** None while something else is shown. */
  readonly active?: string
  readonly onSelect: (page: string) => void
}

export const SettingsNavigation = ({ pages, active, onSelect }: NavigationProps) => (
  <MwSidebarNav aria-label="Settings pages">
    {settingsPageGroups(pages).map(group => {
      const Group = group.owned ? OwnedGroup : PlainGroup
      return <Group key={`${group.owned} ${group.name}`} group={group} active={active} onSelect={onSelect} />
    })}
  </MwSidebarNav>
)

type GroupProps = Omit<NavigationProps, 'pages'> & { readonly group: SettingsPageGroup }

const PlainGroup = ({ group, ...rest }: GroupProps) => (
  <MwSidebarGroup>
    {group.name && <MwSidebarGroupLabel>{group.name}</MwSidebarGroupLabel>}
    <PageItems pages={group.pages} {...rest} />
  </MwSidebarGroup>
)

/** Its name leads to its first page. */
const OwnedGroup = ({ group, onSelect, active }: GroupProps) => (
  <MwSidebarMenu>
    <MwSidebarMenuItem>
      <MwSidebarMenuButton onClick={() => group.pages[0] && onSelect(group.pages[0].id)}>
        <MwIcon name="server" />
        <span {...stylex.props(styles.name)}>{group.name}</span>
      </MwSidebarMenuButton>
      <MwSidebarMenuChildren>
        <PageItems pages={group.pages} active={active} onSelect={onSelect} />
      </MwSidebarMenuChildren>
    </MwSidebarMenuItem>
  </MwSidebarMenu>
)

/** A link may lead to a page that stands far down. */
const showItem = (item: HTMLElement | null) => item?.scrollIntoView({ block: 'nearest' })

const PageItems = ({ pages, active, onSelect }: NavigationProps) => (
  <MwSidebarMenu>
    {pages.map(({ id, label, icon }) => (
      <MwSidebarMenuItem key={id}>
        <MwSidebarMenuButton
          ref={id === active ? showItem : undefined}
          className={item}
          isActive={id === active}
          aria-current={id === active ? 'page' : undefined}
          onClick={() => onSelect(id)}
        >
          <MwIcon name={icon} />
          {label}
        </MwSidebarMenuButton>
      </MwSidebarMenuItem>
    ))}
  </MwSidebarMenu>
)

/** Takes the navigation's place where there is no room for it. */
export const SettingsPageSelect = ({ pages, active, onSelect }: NavigationProps) => (
  <Select value={active ?? null} onValueChange={page => typeof page === 'string' && onSelect(page)}>
    <MwSelectTrigger aria-label="Settings page" />
    <MwSelectContent>
      {settingsPageGroups(pages).map(({ name, owned, pages: grouped }) => (
        <SelectGroup key={`${owned} ${name}`}>
          {name && <MwSelectGroupLabel>{name}</MwSelectGroupLabel>}
          {grouped.map(({ id, label }) => (
            <MwSelectItem key={id} value={id}>
              {label}
            </MwSelectItem>
          ))}
        </SelectGroup>
      ))}
    </MwSelectContent>
  </Select>
)

const styles = stylex.create({
  // The dialog is still growing to its size when the page's item comes into view.
  item: { scrollMarginBlock: spaceTokens.size4 },
  name: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
const { className: item } = stylex.props(styles.item)
