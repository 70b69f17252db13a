import { Item, ItemText } from '#design/items/item.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Note } from '#design/type/text.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import type { SettingsSearchHit } from './search-settings.ts'

type SettingsSearchResultsProps = {
  readonly query: string
  readonly hits: readonly SettingsSearchHit[]
  readonly onSelect: (page: string, anchor?: string) => void
}

export function SettingsSearchResults({ query, hits, onSelect }: SettingsSearchResultsProps) {
  if (hits.length === 0) return <Note role="status">{`Nothing for "${query.trim()}". Try another word.`}</Note>
  return (
    <MwItemGroup>
      {hits.map(({ page, anchor, label, meta }) => (
        <Item
          key={`${page}/${anchor ?? ''}/${label}`}
          interactive
          render={<ButtonRoot />}
          onClick={() => onSelect(page, anchor)}
        >
          <ItemText title={label}>{meta}</ItemText>
        </Item>
      ))}
    </MwItemGroup>
  )
}
