import { afterEach, beforeEach, expect, test } from 'vitest'
import { injectStyles } from './inject-styles.ts'
import type { Attributes } from './part.ts'
import { setStyleProperty } from './style-property.ts'
import { restoreAttrs, writeAttrs } from './write-attributes.ts'

let element: HTMLInputElement
beforeEach(() => {
  element = document.body.appendChild(document.createElement('input'))
})
afterEach(() => element.remove())

const html = (own: string, ...writes: Attributes[]) => {
  const host = document.createElement('div')
  host.innerHTML = `<i ${own}></i>`
  const child = host.firstElementChild as HTMLElement
  for (const attributes of writes) writeAttrs(child, attributes)
  return child.outerHTML.replace('></i>', '').replace('<i', '').trim()
}

test.each([
  ['takes back what it wrote', '', [{ hidden: '' }, {}], ''],
  ['keeps the page’s name', 'aria-label="Dismiss"', [{ 'aria-label': 'Close' }, {}], 'aria-label="Dismiss"'],
  ['names what has no name', '', [{ 'aria-label': 'Close' }, { 'aria-label': 'Shut' }], 'aria-label="Shut"'],
  [
    'replaces references to kit ids',
    'aria-labelledby="ui-sdk-a"',
    [{ 'aria-labelledby': 'ui-sdk-b' }],
    'aria-labelledby="ui-sdk-b"',
  ],
  [
    'keeps references to the page’s ids',
    'aria-labelledby="title"',
    [{ 'aria-labelledby': 'ui-sdk-b' }],
    'aria-labelledby="title"',
  ],
  ['keeps the page’s id', 'id="mine"', [{ id: 'ui-sdk-b' }, {}], 'id="mine"'],
  [
    'sets and removes single styles',
    'style="color: red;"',
    [{ style: 'width: 1px; --x: a' }, { style: '--x: b' }],
    'style="color: red; --x: b;"',
  ],
])('%s', (_, own, writes: readonly Attributes[], expected) => {
  expect(html(own, ...writes)).toBe(expected)
})

test('an owner takes nothing from another one', () => {
  writeAttrs(element, { 'aria-expanded': 'true', id: 'ui-sdk-menu' }, 'menu')
  writeAttrs(element, { 'aria-expanded': 'true', id: 'ui-sdk-dialog' }, 'dialog')
  writeAttrs(element, {}, 'dialog')
  expect([element.getAttribute('aria-expanded'), element.id]).toEqual(['true', 'ui-sdk-menu'])
})

test('restoring puts back what stood there, except where somebody changed it since', () => {
  element.setAttribute('role', 'textbox')
  element.setAttribute('aria-controls', 'list ui-sdk-old')
  writeAttrs(element, { role: 'combobox', 'aria-controls': 'ui-sdk-new', 'aria-expanded': 'true' }, 'menu')
  element.setAttribute('aria-expanded', 'false')
  restoreAttrs(element, 'menu')
  expect(element.getAttributeNames().map(name => `${name}=${element.getAttribute(name)}`)).toEqual([
    'role=textbox',
    'aria-controls=list',
    'aria-expanded=false',
  ])
})

test('a written value shows in a field that was typed into', () => {
  element.value = 'typed'
  writeAttrs(element, { value: 'kit' })
  expect(element.value).toBe('kit')
})

test('a style property goes back to the page’s value unless the page changed it', () => {
  element.style.setProperty('color', 'red', 'important')
  const restore = setStyleProperty(element, 'color', 'blue')
  expect(element.style.color).toBe('blue')
  restore()
  expect(element.getAttribute('style')).toBe('color: red !important;')
  const restoreLater = setStyleProperty(element, 'color', 'blue')
  element.style.color = 'green'
  restoreLater()
  expect(element.style.color).toBe('green')
})

test.each([
  ['no policy', '', ['style:null']],
  ['a policy with a nonce', '<meta property="csp-nonce" nonce="abc">', ['style:abc']],
  ['a policy without one', '<meta property="csp-nonce">', ['adopted']],
])('injects styles under %s', (_, meta, expected) => {
  const frame = document.body.appendChild(document.createElement('iframe'))
  const { contentDocument } = frame
  if (!contentDocument) throw new Error('no frame')
  contentDocument.head.innerHTML = `${meta}<style id="page"></style>`
  injectStyles(contentDocument, 'ui-sdk-a', 'i { color: red }')
  injectStyles(contentDocument, 'ui-sdk-a', 'i { color: blue }')
  const sheets = contentDocument.adoptedStyleSheets.map(() => 'adopted')
  const styles = [...contentDocument.querySelectorAll<HTMLStyleElement>('style[id^=ui-sdk]')]
  expect([...styles.map(style => `style:${style.nonce || null}`), ...sheets]).toEqual(expected)
  const probe = contentDocument.body.appendChild(contentDocument.createElement('i'))
  expect(contentDocument.defaultView?.getComputedStyle(probe).color).toBe('rgb(0, 0, 255)')
  frame.remove()
})
