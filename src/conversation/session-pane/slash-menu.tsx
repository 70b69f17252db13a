import * as stylex from '@stylexjs/stylex'
import { MwCommandGroupLabel, MwCommandList, MwCommandOption } from '#design/menus/command.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { CommandGroup, CommandRoot } from '#kit/collections/command/command-parts.tsx'
import type { SlashChoice } from '#src/places/projects/thread-commands.ts'
import type { useComboboxMenu } from '../emoji/use-combobox-menu.ts'

type SlashMenuProps = {
  readonly choices: readonly SlashChoice[]
  readonly menu: ReturnType<typeof useComboboxMenu>['menu']
  readonly onPick: (choice: SlashChoice) => void
}

/** What a word after a slash can begin. The text field drives it. */
export function SlashMenu({ choices, menu, onPick }: SlashMenuProps) {
  const lit = choices.find(({ id }) => id === menu.highlight) ?? choices[0]
  return (
    <CommandRoot
      ref={menu.ref}
      aria-label="Commands"
      filter={false}
      loop
      value={lit?.id ?? null}
      onValueChange={menu.onHighlight}
      className={popup}
    >
      <MwCommandList aria-label="Commands">
        <CommandGroup>
          <MwCommandGroupLabel>Commands</MwCommandGroupLabel>
          {choices.map(choice => (
            <MwCommandOption key={choice.id} value={choice.id} data-value={choice.id} onSelect={() => onPick(choice)}>
              {choice.command}
              <Meta>{choice.label}</Meta>
            </MwCommandOption>
          ))}
        </CommandGroup>
      </MwCommandList>
    </CommandRoot>
  )
}

const styles = stylex.create({
  popup: { insetBlockEnd: `calc(100% + ${spaceTokens.size2})`, insetInline: 0, position: 'absolute', zIndex: 1 },
})
const { className: popup } = stylex.props(surfaceStyles.popup, styles.popup)
