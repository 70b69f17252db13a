import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { bindShortcut } from './bind-shortcut.ts'
import type { Layer } from './layer.ts'
import { matchShortcut } from './match-shortcut.ts'
import { registerPopupElement } from './popup-elements.ts'
import { pushLayer } from './push-layer.ts'
import { shortcutHint } from './shortcut-hint.ts'
import { shortcutAriaKeys } from './shortcut-keys.ts'
import { createShortcutRegistry } from './shortcut-registry.ts'

const registry = createShortcutRegistry()
afterEach(() => {
  registry.destroy()
  document.body.replaceChildren()
})

const [META, CONTROL, ALT, SHIFT] = ['metaKey', 'ctrlKey', 'altKey', 'shiftKey']

test.each([
  { keys: 'mod+k', apple: true, key: 'k', held: [META], fires: true },
  { keys: 'mod+k', apple: false, key: 'k', held: [CONTROL], fires: true },
  { keys: 'mod+k', apple: false, key: 'K', held: [CONTROL, SHIFT], fires: false },
  { keys: 'mod+k ctrl+j', apple: true, key: 'j', held: [CONTROL], fires: true },
  { keys: 'ctrl+space', key: ' ', held: [CONTROL], fires: true },
  { keys: '?', key: '?', held: [SHIFT], fires: true },
  { keys: '?', key: '?', held: [], fires: true },
  { keys: '1', key: '!', code: 'Digit1', held: [SHIFT], fires: false },
  { keys: 'f6', key: 'F6', held: [], fires: true },
  // Alt gives another character, a Dvorak keyboard another letter.
  { keys: 'alt+k', key: '˚', code: 'KeyK', held: [ALT], fires: true },
  { keys: 'mod+k', apple: true, key: 't', code: 'KeyK', held: [META], fires: false },
])('$keys and $key with $held', ({ keys, apple = false, key, code = '', held, fires }) => {
  const modifiers = Object.fromEntries(held.map(name => [name, true]))
  const event = new KeyboardEvent('keydown', { key, code, ...modifiers })
  expect(matchShortcut(event, keys, apple) !== undefined).toBe(fires)
})

test('a shortcut is written as the platform does', () => {
  expect(shortcutHint('shift+mod+k', true)).toBe('\u2066⇧⌘K\u2069')
  expect(shortcutHint('shift+mod+k esc', false)).toBe('\u2066Shift+Ctrl+K\u2069')
  expect(shortcutHint('')).toBe('')
  expect(shortcutAriaKeys('mod+k pageUp', true)).toBe('Meta+K PageUp')
})

test('the newest registration fires, once for each press, and not for what is typed', async () => {
  const fired: string[] = []
  registry.register('k', () => fired.push('old'))
  const unregister = registry.register('k', () => fired.push('new'))
  registry.register('ctrl+k', () => fired.push('ctrl'))
  registry.register('ctrl+j', () => fired.push('never in a field'), { allowInInput: false })
  const prevented: boolean[] = []
  const note = (event: Event) => prevented.push(event.defaultPrevented)
  window.addEventListener('keydown', note)
  await userEvent.keyboard('{k>3/}')
  window.removeEventListener('keydown', note)
  expect(prevented).toEqual([true, true, true])
  unregister()
  await userEvent.keyboard('k')
  expect(fired.splice(0)).toEqual(['new', 'old'])
  document.body.appendChild(document.createElement('input')).focus()
  await userEvent.keyboard('k{Control>}kj{/Control}')
  expect(fired).toEqual(['ctrl'])
})

test('a shortcut that the page changes or takes away fires as it is now', async () => {
  const fired: string[] = []
  const listeners = new Set<() => void>()
  let keys: string | undefined = 'a'
  const subscribe = (listener: () => void) => {
    listeners.add(listener)
    return () => listeners.delete(listener)
  }
  const stop = bindShortcut(
    () => keys,
    ({ key }) => fired.push(key),
    {},
    subscribe,
  )
  for (const next of ['b', undefined, 'a']) {
    await userEvent.keyboard('ab')
    keys = next
    listeners.forEach(listener => listener())
  }
  stop()
  await userEvent.keyboard('ab')
  expect(fired).toEqual(['a', 'b'])
  expect(listeners.size).toBe(0)
})

test('only scopes that are switched on fire, and are listed', async () => {
  let fired = 0
  registry.register('g', () => fired++, { scope: 'board', description: 'Go' })
  await userEvent.keyboard('g')
  expect(registry.list()).toEqual([])
  registry.setScope('board', true)
  await userEvent.keyboard('g')
  expect(fired).toBe(1)
  expect(registry.list()).toMatchObject([{ keys: 'g', description: 'Go', scope: 'board', ariaKeyshortcuts: 'G' }])
})

test('an open dialog silences what lies below it, a closed popup what lies inside it', async () => {
  const fired: string[] = []
  const dialog = document.body.appendChild(document.createElement('div'))
  const release = registerPopupElement(dialog)
  registry.register('k escape', ({ key }) => fired.push(`page ${key}`))
  registry.register('d', () => fired.push('dialog'), { layer: dialog })
  const closedInside = dialog.appendChild(document.createElement('div'))
  registerPopupElement(closedInside)
  registry.register('c', () => fired.push('closed popup'), { layer: closedInside })
  await userEvent.keyboard('dk')
  expect(fired.splice(0)).toEqual(['page k'])

  const layer: Partial<Layer> = {
    active: true,
    blocking: true,
    el: dialog,
    contains: node => dialog.contains(node),
    covers: node => dialog.contains(node),
    onEscape: () => fired.push('closed'),
  }
  const close = pushLayer(layer as Layer)
  await userEvent.keyboard('dck{Escape}')
  expect(fired.splice(0)).toEqual(['dialog', 'closed'])
  layer.blocking = false
  await userEvent.keyboard('k{Escape}')
  expect(fired.splice(0)).toEqual(['page k', 'closed'])
  close()
  release()
  await userEvent.keyboard('{Escape}')
  expect(fired).toEqual(['page Escape'])
})
