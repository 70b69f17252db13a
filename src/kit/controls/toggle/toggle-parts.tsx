import { type ComponentProps, useContext } from 'react'
import { useHandle } from '#kit/core/parts/part-scope.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { markOuter } from '#kit/core/react/pending-options.ts'
import { ToolbarScope } from './roving-scope.ts'
import { toggleGroup } from './toggle-group.ts'
import { toggle } from './toggle.ts'

const { Root } = bindParts(toggle, { root: 'button' })
const { Root: GroupRoot, Group } = bindParts(toggleGroup, { group: 'div' })

type GroupOptions = Omit<ComponentProps<typeof GroupRoot>, 'children' | 'toolbar'>
export type ToggleGroupProps = GroupOptions & Omit<ComponentProps<typeof Group>, keyof GroupOptions>

/** The toggles inside share a value and a tab stop; in a toolbar, that of the toolbar. */
export function ToggleGroup({
  value,
  defaultValue,
  onValueChange,
  multiple,
  deselectable,
  disabled,
  orientation,
  loop,
  controller,
  debug,
  ...element
}: ToggleGroupProps) {
  const options = { value, defaultValue, onValueChange, multiple, deselectable, disabled, orientation, loop, debug }
  return (
    <GroupRoot {...options} controller={controller} toolbar={useContext(ToolbarScope)}>
      <Group {...element} />
    </GroupRoot>
  )
}

export type ToggleRootProps = Omit<ComponentProps<typeof Root>, 'group' | 'toolbar'>

/** A button that is pressed or not, alone or as one of a group's. */
export function ToggleRoot(props: ToggleRootProps) {
  const group = useHandle(toggleGroup)
  return <Root {...props} group={group && markOuter(group, group.api)} toolbar={useContext(ToolbarScope)} />
}
