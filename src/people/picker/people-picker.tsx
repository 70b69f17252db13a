import * as stylex from '@stylexjs/stylex'
import {
  type ComponentProps,
  createContext,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  use,
  useState,
} from 'react'
import { fieldStyles } from '#design/fields/field-styles.ts'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwCommandGroupLabel, MwCommandList, MwCommandOption } from '#design/menus/command.tsx'
import { joinClassNames, mergeClassName } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { keyboardFocusProps } from '#design/styles/keyboard-focus.ts'
import { styled } from '#design/styles/styled.tsx'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import {
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItemText,
  CommandRoot,
  type CommandRootProps,
  CommandStatus,
} from '#kit/collections/command/command-parts.tsx'
import { PickerContext, type PickedOptions, usePicked, usePicker } from './picked-values.ts'

type PeoplePickerProps = CommandRootProps & PickedOptions

/** A search field with a list from which people, bots or roles are picked. */
export function PeoplePicker(props: PeoplePickerProps) {
  const { multiple, picked, defaultPicked, onPickedChange, disabled, ...others } = props
  const { query: given, defaultQuery = '', onQueryChange, onAction, className, ...rest } = others
  const [typed, setTyped] = useState(defaultQuery)
  const query = given ?? typed
  const picker = usePicked({ multiple, picked, defaultPicked, onPickedChange, disabled }, query)
  return (
    <PickerContext value={picker}>
      <CommandRoot
        {...rest}
        query={query}
        onQueryChange={(next, details) => {
          setTyped(next)
          onQueryChange?.(next, details)
        }}
        onAction={(value, details) => {
          picker.toggle(value)
          if (multiple) setTyped('')
          return onAction?.(value, details)
        }}
        className={mergeClassName(root, className)}
      />
    </PickerContext>
  )
}

/** Looks like a text field, and holds what is picked before the text. */
export function PeoplePickerChips({ className, onMouseDown, ...rest }: ComponentProps<'div'>) {
  const press = (event: MouseEvent<HTMLDivElement>) => {
    onMouseDown?.(event)
    if (event.target !== event.currentTarget) return
    event.preventDefault()
    event.currentTarget.querySelector('input')?.focus()
  }
  return <div {...rest} onMouseDown={press} className={joinClassNames(chips, className)} />
}

export const PeoplePickerValue = ({ children }: { readonly children: (picked: readonly string[]) => ReactNode }) =>
  children(usePicker('PeoplePickerValue').picked)

const ChipContext = createContext<string | undefined>(undefined)

export const PeoplePickerChip = ({
  value,
  className,
  ...rest
}: ComponentProps<'span'> & { readonly value: string }) => (
  <ChipContext value={value}>
    <span {...rest} data-value={value} className={joinClassNames(chip, className)} />
  </ChipContext>
)

export const PeoplePickerChipLabel = styled('span', () => stylex.props(styles.chipLabel))

/** Takes what its chip stands for out again. */
export function PeoplePickerChipRemove({ className, onClick, children, ...rest }: ComponentProps<'button'>) {
  const { remove, disabled } = usePicker('PeoplePickerChipRemove')
  const value = use(ChipContext)
  if (value === undefined) throw new Error('PeoplePickerChipRemove goes inside PeoplePickerChip.')
  return (
    <button
      type="button"
      {...rest}
      disabled={disabled || rest.disabled}
      onClick={event => {
        onClick?.(event)
        if (!event.defaultPrevented) remove(value)
      }}
      className={joinClassNames(chipRemove, className)}
    >
      {children ?? <MwIcon name="close" size="small" />}
    </button>
  )
}

type PeoplePickerInputProps = Omit<ComponentProps<typeof CommandInput>, 'className'> &
  Pick<ComponentProps<'input'>, 'onFocus' | 'onBlur' | 'onKeyDown' | 'className'>

export function PeoplePickerInput(props: PeoplePickerInputProps) {
  const { className, onFocus, onBlur, onKeyDown, ...rest } = props
  const { picked, multiple, query, remove } = usePicker('PeoplePickerInput')
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    onKeyDown?.(event)
    const last = picked.at(-1)
    if (event.key !== 'Backspace' || event.defaultPrevented || query || !multiple || last === undefined) return
    event.preventDefault()
    remove(last)
  }
  return (
    <CommandInput
      {...rest}
      {...keyboardFocusProps({ onFocus, onBlur })}
      onKeyDown={handleKey}
      className={joinClassNames(input, className)}
    />
  )
}

export const PeoplePickerStatus = CommandStatus
export const PeoplePickerEmpty = CommandEmpty
export const PeoplePickerList = (props: ComponentProps<typeof MwCommandList>) => (
  <MwCommandList {...props} aria-multiselectable={usePicker('PeoplePickerList').multiple} />
)
export const PeoplePickerGroup = CommandGroup
export const PeoplePickerGroupLabel = MwCommandGroupLabel

type PeoplePickerItemProps = Pick<ComponentProps<typeof MwCommandOption>, 'label' | 'disabled' | 'className'> & {
  readonly value: string
  readonly children?: ReactNode
}

/** Somebody who can be picked. */
export function PeoplePickerItem({ value, disabled, children, ...rest }: PeoplePickerItemProps) {
  const picker = usePicker('PeoplePickerItem')
  const isPicked = picker.picked.includes(value)
  return (
    <MwCommandOption
      {...rest}
      value={value}
      disabled={disabled || picker.disabled}
      aria-checked={picker.multiple ? isPicked : undefined}
    >
      {children}
      {picker.multiple && (
        <MwIcon name="check" weight="bold" {...stylex.props(styles.check, !isPicked && styles.off)} />
      )}
    </MwCommandOption>
  )
}

/** The label, with what the search matches in it marked. */
export const PeoplePickerItemText = CommandItemText

const styles = stylex.create({
  root: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size2, minWidth: 0 },
  chips: {
    alignItems: 'center',
    cursor: 'text',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size1,
    maxHeight: dimensionTokens.heightComposerMaximum,
    minHeight: dimensionTokens.heightLarge,
    overflowY: 'auto',
    padding: spaceTokens.size1,
  },
  chip: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerFull,
    cursor: 'default',
    display: 'inline-flex',
    gap: spaceTokens.size1,
    height: dimensionTokens.heightExtraSmall,
    maxWidth: '100%',
    minWidth: 0,
    paddingInlineStart: spaceTokens.size1,
  },
  chipLabel: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  chipRemove: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, ':hover': colorTokens.textDefault },
    cursor: 'pointer',
    display: 'flex',
    flexShrink: 0,
    height: '100%',
    justifyContent: 'center',
    padding: 0,
    width: dimensionTokens.heightExtraSmall,
  },
  input: {
    backgroundColor: 'transparent',
    borderStyle: 'none',
    flexGrow: 1,
    margin: 0,
    minWidth: '8ch',
    outline: 'none',
    paddingBlock: 0,
    paddingInline: spaceTokens.size1_5,
    width: 0,
  },
  check: { marginInlineStart: 'auto' },
  off: { visibility: 'hidden' },
})

const { className: root } = stylex.props(styles.root)
const { className: chips } = stylex.props(typography.input, fieldStyles.frame, focusStyles.field, styles.chips)
const { className: chip } = stylex.props(typography.metadata, styles.chip)
const { className: chipRemove } = stylex.props(focusStyles.ring, styles.chipRemove)
const { className: input } = stylex.props(typography.input, fieldStyles.text, styles.input)
