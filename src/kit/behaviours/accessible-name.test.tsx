import { afterEach, expect, test } from 'vitest'
import { createStore } from '#kit/core/state/store.ts'
import { accessibleName } from './accessible-name.ts'
import { type FieldName, listNameAttrs, readFieldName } from './field-name.ts'

const host = document.body.appendChild(document.createElement('div'))
afterEach(() => host.replaceChildren())

function mount(html: string): Element {
  host.innerHTML = html
  const element = host.querySelector('[data-it]')
  if (!element) throw new Error('nothing to name')
  return element
}

test.each([
  ['<button data-it><svg><title>Close</title></svg></button>', 'Close'],
  ['<button data-it aria-label="Dismiss"><svg><title>Close</title></svg></button>', 'Dismiss'],
  ['<button data-it><span>Save</span><span>all</span></button>', 'Saveall'],
  ['<button data-it><div>Save</div><div>all</div></button>', 'Save all'],
  ['<button data-it>Save <span hidden>nothing</span><i aria-hidden="true">x</i> now</button>', 'Save now'],
  ['<button data-it>Send to <img alt="Ada"><input value="x"></button>', 'Send to Ada'],
  ['<button data-it title="More"><i></i></button>', 'More'],
  ['<a data-it href="#"><i title="Home"></i></a>', 'Home'],
  ['<div data-it role="tab extra">Files</div>', 'Files'],
  ['<div data-it>Files</div>', ''],
  ['<span hidden id="a">Full <b>name</b></span><input data-it aria-labelledby="a missing">', 'Full name'],
  ['<b id="a" aria-labelledby="c">A</b><b id="c">C</b><div data-it aria-labelledby="a c">x</div>', 'A C'],
  ['<label>Age <input data-it></label><label for="age">Years</label>', 'Age'],
  ['<fieldset data-it><legend>Size</legend><legend>Other</legend></fieldset>', 'Size'],
])('%s is named %j', (html, name) => {
  expect(accessibleName(mount(html))).toBe(name)
})

test.each([
  ['<input data-it aria-labelledby="a b">', { 'aria-labelledby': 'a b' }],
  ['<label id="own">Fruit <input data-it aria-labelledby="it-label"></label>', { 'aria-labelledby': 'own' }],
  ['<input data-it aria-label="Fruit">', { 'aria-label': 'Fruit' }],
  ['<input data-it>', { 'aria-labelledby': 'it-input' }],
])('the list of %s takes its name', async (html, attributes) => {
  const store = createStore<{ fieldName: FieldName | null }>({ fieldName: null })
  readFieldName(mount(html), store, 'it')
  await Promise.resolve()
  expect(listNameAttrs(store.get(), 'it')).toEqual(attributes)
})
