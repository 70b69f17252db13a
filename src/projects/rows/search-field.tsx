import type { ComponentProps } from 'react'
import { MwPanelHeaderSearch } from '#design/frame/panel-header-search.tsx'
import { SearchBox } from '#src/forms/search-box.tsx'

const MAX_LENGTH = 200

type SearchFieldProps = Pick<ComponentProps<'div'>, 'style'> & {
  readonly label: string
  readonly value: string
  readonly onChange: (value: string) => void
}

/** Searches what is below a header. */
export const SearchField = ({ label, value, onChange, style }: SearchFieldProps) => (
  <MwPanelHeaderSearch label={label} style={style}>
    <SearchBox
      role="search"
      variant="quiet"
      size="small"
      label={label}
      maxLength={MAX_LENGTH}
      value={value}
      onValueChange={onChange}
    />
  </MwPanelHeaderSearch>
)
