import type { ComponentProps } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwCommandGroupLabel, MwCommandList, MwCommandOption } from '#design/menus/command.tsx'
import { Meta } from '#design/type/text.tsx'
import { CommandGroup, CommandRoot } from '#kit/collections/command/command-parts.tsx'
import { type SearchOption, searchFilterOptions } from './search-suggestions.ts'

type MenuProps = {
  readonly heading?: string
  readonly items?: readonly SearchOption[]
  readonly onPick: (value: string) => void
  readonly menu?: ComponentProps<typeof CommandRoot>['ref']
  readonly highlight?: string | null
  readonly onHighlight?: (value: string | null) => void
}

/** A list that the keys of a search field walk through. */
export function SearchOptionsMenu(props: MenuProps) {
  const { heading = 'Search options', items = searchFilterOptions, onPick, menu, highlight, onHighlight } = props
  const highlighted = items.find(({ value }) => value === highlight) ?? items[0]
  return (
    <CommandRoot
      ref={menu}
      aria-label={heading}
      filter={false}
      loop
      value={highlighted?.value ?? null}
      onValueChange={onHighlight}
    >
      <MwCommandList aria-label={heading}>
        <CommandGroup>
          <MwCommandGroupLabel>{heading}</MwCommandGroupLabel>
          {items.map(({ value, label, hint, icon }) => (
            <MwCommandOption key={value} value={value} data-value={value} onSelect={() => onPick(value)}>
              {icon && <MwIcon name={icon} />}
              {label}
              {hint && <Meta>{hint}</Meta>}
            </MwCommandOption>
          ))}
        </CommandGroup>
      </MwCommandList>
    </CommandRoot>
  )
}
