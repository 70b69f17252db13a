import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { bindParts } from './bind-parts.ts'
import { kind } from '../declaring/declaration.ts'
import { defineComponent } from '../declaring/define-component.ts'
import { requireHandle } from '../parts/part-scope.ts'
import { markOuter } from './pending-options.ts'

const group = defineComponent({
  name: 'toggle-group',
  options: { value: 'string' },
  state: ({ value }) => ({ value }),
  sync: ({ value }) => ({ value }),
  api: ({ store }) => ({ isPressed: (value?: string) => store.get().value === value }),
  slots: () => ({}),
})
const pressedIn = ({ group, value }: { group?: { isPressed(value?: string): boolean }; value?: string }) => ({
  pressed: group?.isPressed(value) ?? false,
})
const toggle = defineComponent({
  name: 'toggle',
  options: { group: kind<ReturnType<typeof group>['api']>('value'), value: 'string' },
  state: pressedIn,
  sync: pressedIn,
  api: () => ({}),
  slots: define => ({ root: define({ state: ({ pressed }) => ({ pressed }) }) }),
})
const { Root: Group } = bindParts(group, {})
const { Root: Toggle } = bindParts(toggle, { root: 'button' })

test('a component inside another one never shows what the outer one has left behind', () => {
  const shown = new Set<string>()
  const Item = ({ value }: { value: string }) => {
    const handle = requireHandle(group)
    return (
      <Toggle group={markOuter(handle, handle.api)} value={value}>
        {({ pressed }) => {
          shown.add(`${value} ${pressed}`)
          return value
        }}
      </Toggle>
    )
  }
  const items = (value: string) => (
    <Group value={value}>
      <Item value="a" />
      <Item value="b" />
    </Group>
  )
  const { rerender } = render(items('a'))
  expect([...shown]).toEqual(['a true', 'b false'])
  shown.clear()
  rerender(items('b'))
  expect([...shown]).toEqual(['a false', 'b true'])
})
