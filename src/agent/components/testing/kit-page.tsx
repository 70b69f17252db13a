import type { ReactNode } from 'react'
import { SliderControl, SliderRoot, type SliderRootProps, SliderThumb } from '#kit/controls/slider/slider-parts.tsx'
import { TabsList, TabsPanel, TabsRoot, TabsTab } from '#kit/controls/tabs/tabs-parts.tsx'
import {
  SelectContent,
  SelectItem,
  SelectRoot,
  type SelectRootProps,
  SelectTrigger,
} from '#kit/menus/select/select-parts.tsx'
import { MenuContent } from '#kit/menus/menu/menu-content.tsx'
import { MenuItem, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'

// Components of the kit as small as they can be, for pages that agents read and use in tests.

type SelectProps = SelectRootProps & { readonly label: string; readonly options?: readonly string[] }

/** With options, its items are known only while they are rendered. */
export const Select = ({ label, options, ...props }: SelectProps) => (
  <SelectRoot {...props}>
    <SelectTrigger aria-label={label} />
    {options && (
      <SelectContent>
        {options.map(option => (
          <SelectItem key={option} value={option.toLowerCase()}>
            {option}
          </SelectItem>
        ))}
      </SelectContent>
    )}
  </SelectRoot>
)

export const Slider = ({ label, ...props }: SliderRootProps & { readonly label: string }) => (
  <SliderRoot {...props} style={{ width: 200 }}>
    <SliderControl style={{ height: 20 }}>
      <SliderThumb aria-label={label} style={{ width: 20, height: 20 }} />
    </SliderControl>
  </SliderRoot>
)

type MenuProps = { readonly label: string; readonly items: Readonly<Record<string, () => unknown>> }

export const Menu = ({ label, items }: MenuProps) => (
  <MenuRoot>
    <MenuTrigger>{label}</MenuTrigger>
    <MenuContent>
      {Object.entries(items).map(([name, onSelect]) => (
        <MenuItem key={name} onSelect={onSelect}>
          {name}
        </MenuItem>
      ))}
    </MenuContent>
  </MenuRoot>
)

type PanelProps = { readonly label: string; readonly children?: ReactNode }

export const Section = ({ label, children }: PanelProps) => (
  <CollapsibleRoot>
    <CollapsibleTrigger>{label}</CollapsibleTrigger>
    <CollapsiblePanel>{children}</CollapsiblePanel>
  </CollapsibleRoot>
)

/** A tab for each name; the first is selected. */
export const Tabs = ({ panels }: { readonly panels: Readonly<Record<string, ReactNode>> }) => (
  <TabsRoot aria-label="Settings">
    <TabsList>
      {Object.keys(panels).map(name => (
        <TabsTab key={name} value={name.toLowerCase()}>
          {name}
        </TabsTab>
      ))}
    </TabsList>
    {Object.entries(panels).map(([name, panel]) => (
      <TabsPanel key={name} value={name.toLowerCase()}>
        {panel}
      </TabsPanel>
    ))}
  </TabsRoot>
)
