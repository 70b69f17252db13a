import { useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwCommandGroupLabel, MwCommandList, MwCommandOption } from '#design/menus/command.tsx'
import { DialogHeading } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { Meta } from '#design/type/text.tsx'
import { CommandGroup } from '#kit/collections/command/command-parts.tsx'
import { InlineCommand, InlineCommandInput } from '../inline-command.tsx'

type CategoryPickerProps = {
  /** The server's. */
  readonly categories: readonly string[]
  readonly current?: string
  /** The empty text takes the channel out of its category. */
  readonly onPick: (category: string) => void
}
type CategoryDialogProps = CategoryPickerProps & {
  /** As it is written in the list. */
  readonly channel: string
  readonly onClose: () => void
}

/** Puts a channel under one of the list's headings, or under a new one. */
export const CategoryDialog = ({ channel, onPick, onClose, ...rest }: CategoryDialogProps) => (
  <OpenDialog onClose={onClose} initialFocus="input">
    <DialogHeading title={`Move ${channel} to a category`}>
      Channels in a category are listed under its name.
    </DialogHeading>
    <CategoryPicker
      {...rest}
      onPick={category => {
        onPick(category)
        onClose()
      }}
    />
  </OpenDialog>
)

const MAX_CATEGORY_CHARS = 100
/** Values that no category has: names are trimmed. */
const [NEW, NONE] = [' new', ' none']

function CategoryPicker({ categories, current, onPick }: CategoryPickerProps) {
  const [query, setQuery] = useState('')
  const name = query.trim()
  const folded = name.toLowerCase()
  const found = categories.filter(category => category.toLowerCase().includes(folded))
  const isNew = name !== '' && !categories.some(category => category.toLowerCase() === folded)
  const pick = (value: string) => onPick(value === NEW ? name : value === NONE ? '' : value)
  return (
    <InlineCommand query={query} onQueryChange={setQuery} filter={false} autoHighlight onAction={pick}>
      <InlineCommandInput
        aria-label="Find or create a category"
        placeholder="Find or create a category"
        maxLength={MAX_CATEGORY_CHARS}
      />
      <MwCommandList>
        {found.length > 0 && (
          <CommandGroup>
            <MwCommandGroupLabel>Categories</MwCommandGroupLabel>
            {found.map(category => (
              <MwCommandOption key={category} value={category} label={category}>
                <MwIcon name="folder" />
                {category}
                {category === current && (
                  <MwIcon name="check" role="img" aria-hidden={undefined} aria-label="Current" />
                )}
              </MwCommandOption>
            ))}
          </CommandGroup>
        )}
        {isNew && (
          <MwCommandOption value={NEW} label={`Create “${name}”`}>
            <MwIcon name="plus" />
            Create “{name}”
          </MwCommandOption>
        )}
        {current && !name && (
          <MwCommandOption value={NONE} label={`Take it out of ${current}`}>
            <MwIcon name="close" />
            Take it out of {current}
          </MwCommandOption>
        )}
      </MwCommandList>
      {!isNew && <Meta as="p">Type a name to make a category.</Meta>}
    </InlineCommand>
  )
}
