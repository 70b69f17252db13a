import { MenuCheckboxItem, MenuRadioGroup, MenuRadioItem } from './choice-parts.tsx'
import { MenuSubmenuContent } from './menu-content.tsx'
import type { MenuData, MenuDataEntry } from './menu-data.ts'
import {
  MenuGroup,
  MenuGroupLabel,
  MenuItem,
  MenuSeparator,
  MenuSubmenuRoot,
  MenuSubmenuTrigger,
} from './menu-parts.tsx'

/** The items of a menu that is given as data. */
export const MenuItems = ({ items }: { readonly items: MenuData }) => items.map(renderEntry)

function renderEntry(entry: MenuDataEntry, index: number) {
  if (typeof entry === 'string') {
    return (
      <MenuItem key={entry} value={entry}>
        {entry}
      </MenuItem>
    )
  }
  switch (entry.type) {
    case undefined:
    case 'item': {
      const { value, label, disabled, shortcut, closeOnSelect, destructive } = entry
      const item = { value, disabled, shortcut, closeOnSelect, destructive }
      return (
        <MenuItem key={value} {...item}>
          {label}
        </MenuItem>
      )
    }
    case 'checkbox': {
      const { value, label, disabled, checked, defaultChecked, closeOnSelect } = entry
      const item = { value, disabled, checked, defaultChecked, closeOnSelect }
      return (
        <MenuCheckboxItem key={value} {...item}>
          {label}
        </MenuCheckboxItem>
      )
    }
    case 'radio-group': {
      const { name, value, defaultValue, label, items } = entry
      return (
        <MenuRadioGroup key={name} name={name} value={value} defaultValue={defaultValue}>
          {label && <MenuGroupLabel>{label}</MenuGroupLabel>}
          {items.map(item => (
            <MenuRadioItem key={item.value} value={item.value} disabled={item.disabled}>
              {item.label}
            </MenuRadioItem>
          ))}
        </MenuRadioGroup>
      )
    }
    case 'group':
      return (
        <MenuGroup key={`group-${index}`}>
          {entry.label && <MenuGroupLabel>{entry.label}</MenuGroupLabel>}
          <MenuItems items={entry.items} />
        </MenuGroup>
      )
    case 'submenu':
      return (
        <MenuSubmenuRoot key={`submenu-${index}`}>
          <MenuSubmenuTrigger disabled={entry.disabled}>{entry.label}</MenuSubmenuTrigger>
          <MenuSubmenuContent>
            <MenuItems items={entry.items} />
          </MenuSubmenuContent>
        </MenuSubmenuRoot>
      )
    case 'separator':
      return <MenuSeparator key={`separator-${index}`} />
    default:
      return null
  }
}
