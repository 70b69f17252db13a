import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { render } from '#src/lib/testing/render.tsx'
import { createHighlightPreview } from './highlight-preview.ts'

type State = { preview: string | null }
const reactions = defineComponent({
  name: 'test-reactions',
  options: { onReact: kind<(emoji: string) => void>('callback') },
  state: (): State => ({ preview: null }),
  api: context => ({
    preview: createHighlightPreview(context, {
      key: 'preview',
      slot: 'emoji',
      choose: emoji => context.options().onReact?.(emoji),
      disabled: emoji => emoji === 'off',
    }),
  }),
  slots: define => ({
    root: define({}),
    emoji: define({
      props: { value: 'string' },
      attrs: ({ preview }, { key }) => ({ 'data-preview': preview === key ? '' : null }),
      on: {
        pointerdown: (event, { api, key, el }) => el && api.preview.pointerdown(event, key, el),
        keydown: (event, { api, key }) => void api.preview.keydown(event, key),
        focusin: (event, { api, key }) => void api.preview.show(key, { reason: 'list-navigation', event }),
      },
    }),
  }),
})
const { Root, Emoji } = bindParts(reactions, { root: 'div', emoji: 'button' })

function setup() {
  const chosen: string[] = []
  const { host } = render(
    <Root onReact={emoji => chosen.push(emoji)}>
      {['up', 'down', 'off'].map(value => (
        <Emoji key={value} value={value} style={{ width: 50, height: 50 }}>
          {value}
        </Emoji>
      ))}
    </Root>,
  )
  const previewed = () => host.querySelector('[data-preview]')?.textContent
  return { chosen, previewed }
}
const at = (name: string) => centerOf(page.getByRole('button', { name }).element())

test('a press previews what the pointer is over, and its release chooses that', async () => {
  const { chosen, previewed } = setup()
  await mouse.down(at('up'))
  await expect.poll(previewed).toBe('up')
  await mouse.drag(at('down'))
  await expect.poll(previewed).toBe('down')
  await mouse.up(at('down'))
  await expect.poll(previewed).toBeUndefined()
  expect(chosen).toEqual(['down'])

  await mouse.down(at('up'))
  await mouse.drag([300, 300])
  await mouse.up([300, 300])
  await mouse.down(at('up'))
  await mouse.drag(at('down'))
  await userEvent.keyboard('{Escape}')
  await mouse.up(at('down'))
  await mouse.click(at('off'))
  await expect.poll(previewed).toBeUndefined()
  expect(chosen).toEqual(['down'])
})

test('the keyboard previews with an announcement, and keeps or leaves the preview', async () => {
  const { chosen, previewed } = setup()
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('status')).toHaveTextContent('Previewing up. Enter to keep it.')
  await userEvent.keyboard('{Escape}')
  await expect.poll(previewed).toBeUndefined()
  await userEvent.keyboard('{Enter}')
  expect(chosen).toEqual(['up'])
})
