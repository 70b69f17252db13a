import { Activity, Component, type ReactNode, startTransition, Suspense, use, useState } from 'react'
import { flushSync } from 'react-dom'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { bindParts } from './bind-parts.ts'
import { createChange } from '../state/change.ts'
import { defineComponent } from '../declaring/define-component.ts'
import { instanceHooks } from '../declaring/instance-hooks.ts'
import { liveAttrs } from '../parts/live-attributes.ts'
import { isPartPresent, partPropsOutside } from '../parts/part-outside.ts'
import { requireHandle, useHandle } from '../parts/part-scope.ts'
import { partSelects } from '../state/selections.ts'

const disclosure = defineComponent({
  name: 'disclosure',
  options: { open: 'boolean', defaultOpen: 'boolean', onOpenChange: 'callback' },
  state: options => ({ open: options.open ?? options.defaultOpen ?? false }),
  sync: options => (options.open === undefined ? {} : { open: options.open }),
  api: context => {
    const change = createChange(context)
    return {
      toggle: (event: Event) => {
        change('open', !context.store.get().open, { reason: 'trigger-press', event })
      },
    }
  },
  slots: define => ({
    root: define({}),
    trigger: define({
      state: ({ open }) => ({ open }),
      role: 'button',
      attrs: ({ open }, { id }) => ({
        class: 'kit',
        style: 'color: blue; --kit-size: 1px',
        tabindex: '0',
        'aria-label': 'Toggle',
        'aria-expanded': String(open),
        'aria-labelledby': `${id}-title`,
      }),
      on: {
        keydown: (event, view) => {
          if (event.key === 'Enter') view.api.toggle(event)
        },
      },
      press: (view, event) => view.api.toggle(event),
    }),
    title: define({ attrs: (_, { id }) => ({ id: `${id}-title` }) }),
    panel: define({
      present: ({ open }) => open,
      live: liveAttrs(({ open }) => ({ 'data-open': open ? '' : null })),
    }),
    hint: define({ attrs: ({ open }) => ({ hidden: open ? '' : null }) }),
  }),
})
const Disclosure = bindParts(disclosure, { trigger: 'div', title: 'h2', panel: 'p', hint: 'p' })
const trigger = page.getByRole('button')

test('a part outside its root says what is wrong', () => {
  expect(errorOf(<Disclosure.Trigger />)).toBe('The disclosure trigger part must be used inside its root.')
  expect(Disclosure.Trigger.displayName).toBe('DisclosureTrigger')
})

test('the page names and styles a part, the kit says what it is', async () => {
  render(
    <Disclosure.Root>
      <Disclosure.Trigger role="link" aria-label="More" className="page" style={{ color: 'red', margin: 1 }} />
    </Disclosure.Root>,
  )
  await expect.element(trigger).toHaveAttribute('aria-label', 'More')
  await expect.element(trigger).toHaveAttribute('class', 'page kit')
  await expect.element(trigger).toHaveStyle({ color: 'rgb(0, 0, 255)', margin: '1px' })
  expect(trigger.element().getAttribute('style')).toContain('--kit-size: 1px')
})

test('a key that the page takes never reaches the kit', async () => {
  const takeAll = vi.fn((event: React.KeyboardEvent) => event.preventDefault())
  const { rerender } = render(
    <Disclosure.Root>
      <Disclosure.Trigger onKeyDown={takeAll} />
    </Disclosure.Root>,
  )
  trigger.element().focus()
  await userEvent.keyboard('{Enter}')
  expect(takeAll).toHaveBeenCalledOnce()
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'false')
  rerender(
    <Disclosure.Root>
      <Disclosure.Trigger />
    </Disclosure.Root>,
  )
  await userEvent.keyboard('{Enter}')
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'true')
})

test('a controlled component shows nothing until the page says so, and then all of it at once', async () => {
  const asked: unknown[] = []
  const seen: string[] = []
  let show: (open: boolean) => void
  const Page = () => {
    const [open, setOpen] = useState(false)
    show = setOpen
    return (
      <Disclosure.Root open={open} onOpenChange={(next, { source }) => asked.push([next, source])}>
        <Disclosure.Trigger>
          {state => {
            seen.push(`${open} ${state.open}`)
            return 'Toggle'
          }}
        </Disclosure.Trigger>
        <Disclosure.Panel>Panel</Disclosure.Panel>
      </Disclosure.Root>
    )
  }
  render(<Page />)
  await userEvent.click(trigger)
  expect(asked).toEqual([[true, 'mouse']])
  await expect.element(page.getByText('Panel')).not.toBeInTheDocument()
  flushSync(() => show(true))
  expect(page.getByText('Panel').query()).not.toBeNull()
  // It never rendered with the page's new value beside its own old one.
  expect(new Set(seen)).toEqual(new Set(['false false', 'true true']))
})

test('a hidden part stays hidden, whatever the page’s styles say', async () => {
  render(
    <Disclosure.Root>
      <Disclosure.Trigger>Toggle</Disclosure.Trigger>
      <Disclosure.Hint style={{ display: 'block' }}>Press it</Disclosure.Hint>
    </Disclosure.Root>,
  )
  await expect.element(page.getByText('Press it')).toBeVisible()
  await userEvent.click(trigger)
  await expect.element(page.getByText('Press it')).not.toBeVisible()
})

test('references follow an id that the page gives, and return to the kit’s', async () => {
  const parts = (id?: string) => (
    <Disclosure.Root>
      <Disclosure.Trigger />
      <Disclosure.Title id={id}>Title</Disclosure.Title>
    </Disclosure.Root>
  )
  const { rerender } = render(parts('my-title'))
  await expect.element(trigger).toHaveAttribute('aria-labelledby', 'my-title')
  rerender(parts())
  const kitId = page.getByText('Title').element().id
  expect(kitId).toMatch(/^ui-sdk-.+-title$/)
  await expect.element(trigger).toHaveAttribute('aria-labelledby', kitId)
})

test('an id from a render that React gave up names nothing', async () => {
  const never = new Promise<never>(() => {})
  const Waiting = () => use(never)
  const parts = (title: ReactNode) => (
    <Disclosure.Root>
      <Disclosure.Trigger />
      <Suspense>{title}</Suspense>
    </Disclosure.Root>
  )
  const { rerender } = render(
    parts(
      <>
        <Disclosure.Title id="never-there" />
        <Waiting />
      </>,
    ),
  )
  await expect.element(trigger).toBeInTheDocument()
  rerender(parts(<Disclosure.Title>Title</Disclosure.Title>))
  await expect.element(trigger).toHaveAttribute('aria-labelledby', page.getByText('Title').element().id)
})

test('an id from a render that took several turns names its element', async () => {
  const Slow = () => {
    const end = performance.now() + 10
    while (performance.now() < end);
    return null
  }
  let show = () => {}
  const Late = () => {
    const [isShown, setShown] = useState(false)
    show = () => startTransition(() => setShown(true))
    return isShown && [<Disclosure.Title key="title" id="mine" />, <Slow key="1" />, <Slow key="2" />]
  }
  render(
    <Disclosure.Root>
      <Disclosure.Trigger />
      <Late />
    </Disclosure.Root>,
  )
  show()
  await expect.poll(() => document.getElementById('mine')).not.toBeNull()
  await expect.element(trigger).toHaveAttribute('aria-labelledby', 'mine')
})

test('another element takes a part’s place, with its own handlers first', async () => {
  const calls: string[] = []
  const Inner = () => <span>{useHandle(disclosure)?.state.open ? 'open' : 'closed'}</span>
  render(
    <Disclosure.Root defaultOpen>
      <Disclosure.Trigger
        onClick={() => calls.push('part')}
        render={<a href="#there" className="own" onClick={event => (calls.push('element'), event.preventDefault())} />}
      >
        <Inner />
      </Disclosure.Trigger>
    </Disclosure.Root>,
  )
  await expect.element(trigger).toHaveClass('own', 'kit')
  await userEvent.click(trigger)
  expect(calls).toEqual(['element'])
  await expect.element(trigger).toHaveTextContent('open')
})

test('a wrapper can carry a part that React does not render as one', async () => {
  const Wrapper = () => {
    const handle = requireHandle(disclosure)
    return isPartPresent(handle, 'panel') ? (
      <b {...partPropsOutside(handle, 'panel', {}, { title: 'Outside' })} />
    ) : null
  }
  const wrapped = (defaultOpen: boolean) => (
    <Disclosure.Root key={String(defaultOpen)} defaultOpen={defaultOpen}>
      <Wrapper />
    </Disclosure.Root>
  )
  const { host, rerender } = render(wrapped(false))
  expect(host.innerHTML).toBe('')
  rerender(wrapped(true))
  await Promise.resolve()
  expect(host.innerHTML).toBe('<b title="Outside" data-slot="disclosure-panel" data-open=""></b>')
})

test('keeps its state while the page hides it, and ends once it is gone', async () => {
  const living = new Set<string>()
  instanceHooks.add = ({ id }) => {
    living.add(id)
    return () => void living.delete(id)
  }
  const shown = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <Disclosure.Root>
        <Disclosure.Trigger>Toggle</Disclosure.Trigger>
      </Disclosure.Root>
    </Activity>
  )
  const { host, rerender, unmount } = render(shown('visible'))
  await userEvent.click(trigger)
  const [id] = living
  rerender(shown('hidden'))
  rerender(shown('visible'))
  expect([...living]).toEqual([id])
  rerender(shown('hidden'))
  await expect.poll(() => living.size).toBe(0)
  rerender(shown('visible'))
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'true')
  expect([...living]).toEqual([id])
  // Hidden and off the page it ends for good; a new one takes over.
  host.remove()
  rerender(shown('hidden'))
  await expect.poll(() => living.size).toBe(0)
  document.body.append(host)
  rerender(shown('visible'))
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'true')
  await userEvent.click(trigger)
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'false')
  unmount()
  await expect.poll(() => living.size).toBe(0)
  instanceHooks.add = undefined
})

const list = defineComponent({
  name: 'list',
  options: { value: 'string' },
  state: options => ({ highlighted: null as string | null, value: options.value ?? null }),
  sync: options => (options.value === undefined ? {} : { value: options.value }),
  live: ['highlighted'],
  api: ({ store }) => ({ highlight: (key: string) => store.set({ highlighted: key }) }),
  slots: define => ({
    root: define({ attrs: ({ highlighted }) => ({ 'aria-activedescendant': highlighted }) }),
    item: define({
      props: { value: 'key', disabled: 'boolean' },
      selects: partSelects({ highlighted: view => [view.key], value: view => [view.key] }),
      attrs: ({ value }, { id, key }) => ({ id: `${id}-item-${key}`, 'aria-selected': String(value === key) }),
      live: liveAttrs(({ highlighted }, { key }) => ({ 'data-highlighted': highlighted === key ? '' : null })),
      on: { pointerenter: (_, view) => view.api.highlight(view.key) },
    }),
    check: define({
      props: { id: 'id', item: { kind: 'string', from: 'item.value', required: true } },
      present: ({ value }, { props }) => value === props.item,
    }),
  }),
})
const List = bindParts(list, { root: 'div', item: 'div', check: 'i' })

test('of a thousand items only those render again that look different', async () => {
  const rendered: string[] = []
  const rows = Array.from({ length: 1000 }, (_, index) => ({ name: `item ${index}` }))
  const items = rows.map(row => (
    <List.Item key={row.name} value={{ id: row.name }}>
      {() => {
        rendered.push(row.name)
        return row.name
      }}
    </List.Item>
  ))
  const Page = ({ value }: { value: string }) => <List.Root value={value}>{items}</List.Root>
  const { rerender, host } = render(<Page value="item 1" />)
  await userEvent.hover(page.getByText('item 3', { exact: true }))
  await expect.element(page.getByText('item 3', { exact: true })).toHaveAttribute('data-highlighted')
  rendered.length = 0
  await userEvent.hover(page.getByText('item 4', { exact: true }))
  expect([...host.querySelectorAll('[data-highlighted]')].map(item => item.textContent)).toEqual(['item 4'])
  expect(rendered).toEqual([])
  rerender(<Page value="item 2" />)
  expect([...host.querySelectorAll('[aria-selected=true]')].map(item => item.textContent)).toEqual(['item 2'])
})

test('an object that the page writes anew for each render is no news', async () => {
  const hear = vi.fn()
  instanceHooks.add = instance => instance.subscribe(hear)
  const item = (disabled: boolean) => (
    <List.Root>
      <List.Item value={{ id: 'a' }} disabled={disabled} />
    </List.Root>
  )
  const { rerender } = render(item(false))
  const toldOf = async (disabled: boolean) => {
    hear.mockClear()
    rerender(item(disabled))
    await Promise.resolve()
    return hear.mock.calls.length
  }
  expect([await toldOf(false), await toldOf(true)]).toEqual([0, 1])
  instanceHooks.add = undefined
})

test('elements that change hands between parts show what the new one does', async () => {
  const items = (...values: string[]) => (
    <List.Root>
      {values.map((value, index) => (
        <List.Item key={String(index)} value={value}>
          {value}
        </List.Item>
      ))}
    </List.Root>
  )
  const { host, rerender } = render(items('a', 'b'))
  const highlighted = () => [...host.querySelectorAll('[data-highlighted]')].map(item => item.textContent)
  await userEvent.hover(page.getByText('b', { exact: true }))
  for (const values of [['b', 'a'], ['c', 'b'], ['b', 'c'], ['b']]) {
    rerender(items(...values))
    await Promise.resolve()
    expect(highlighted()).toEqual(['b'])
  }
})

test.each([0, 1])('an item that two groups show goes on when group %s takes it away', async leaving => {
  const taking: (() => void)[] = []
  const Group = ({ index }: { index: number }) => {
    const [isShown, show] = useState(true)
    taking[index] = () => show(false)
    return isShown && <List.Item value="a">a</List.Item>
  }
  const groups = [<Group key="recent" index={0} />, <Group key="all" index={1} />]
  const { host, rerender } = render(<List.Root>{groups}</List.Root>)
  const selectedFor = (value: string) => {
    rerender(<List.Root value={value}>{groups}</List.Root>)
    return host.querySelectorAll('[aria-selected=true]').length
  }
  expect(selectedFor('a')).toBe(2)
  flushSync(() => taking[leaving]?.())
  expect([selectedFor('b'), selectedFor('a')]).toEqual([0, 1])
  await userEvent.hover(page.getByText('a', { exact: true }))
  expect(host.querySelector('[data-highlighted]')).not.toBeNull()
})

test('a part takes what it needs from the one around it', () => {
  const { host } = render(
    <List.Root value="a">
      {['a', 'b'].map(value => (
        <List.Item key={value} value={value}>
          {value} <List.Check />
        </List.Item>
      ))}
    </List.Root>,
  )
  expect(host.querySelectorAll('[data-slot="list-check"]')).toHaveLength(1)
  expect(host.querySelector('[aria-selected=true] [data-slot="list-check"]')).not.toBeNull()
  const lost = (
    <List.Root>
      <List.Check />
    </List.Root>
  )
  expect(errorOf(lost)).toBe('<ListCheck> must be used inside <ListItem>.')
})

class Boundary extends Component<{ children: ReactNode }> {
  static message = ''
  override state = { hasFailed: false }
  static getDerivedStateFromError({ message }: Error) {
    Boundary.message = message
    return { hasFailed: true }
  }
  override render = () => (this.state.hasFailed ? null : this.props.children)
}

/** What the element throws while it renders. */
function errorOf(element: ReactNode) {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  render(<Boundary>{element}</Boundary>)
  vi.restoreAllMocks()
  return Boundary.message
}
