import { afterEach, beforeEach, expect, test } from 'vitest'
import { watchTabStop } from './container-tab-stop.ts'
import { focusables, nextFocusableAfter, positiveTabOrder } from './focusables.ts'
import { tabStops } from './tab-stops.ts'

let host: HTMLElement
beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
})
afterEach(() => host.remove())

const ids = (elements: readonly Element[]) => elements.map(({ id }) => id).join(' ')
const get = (id: string) => document.getElementById(id) as HTMLElement

test('Tab reaches what is shown, usable and, among radio buttons, checked', () => {
  host.innerHTML = `
    <a id="plain">no link</a> <a id="link" href="#x">link</a>
    <button id="disabled" disabled></button> <button id="skipped" tabindex="-1"></button>
    <button id="unseen" style="visibility: hidden"></button> <div inert><button id="inert"></button></div>
    <input type="radio" name="size" id="small"> <input type="radio" name="size" id="large" checked>
    <input type="radio" name="colour" id="red"> <input type="radio" name="colour" id="blue">
    <p id="text" contenteditable><b id="nested" contenteditable></b></p>
    <b id="second" tabindex="2"></b> <b id="first" tabindex="1"></b>`
  expect(ids(focusables(host))).toBe('link large red blue text second first')
  expect(ids(positiveTabOrder(focusables(host), host))).toBe('first second')
})

test('Tab from the trigger of a popup passes over the popup', () => {
  host.innerHTML = '<button id="trigger"></button><div id="popup"><a href="#x"></a></div><button id="next"></button>'
  expect(nextFocusableAfter(get('trigger'), get('popup'))?.id).toBe('next')
})

test('the stops in a shadow root stand where it does, in an order of their own', () => {
  host.innerHTML = '<button id="a"></button><div id="box"><button id="slotted"></button></div><button id="z"></button>'
  get('box').attachShadow({ mode: 'open' }).innerHTML =
    '<button id="late"></button><slot></slot><button id="early" tabindex="1"></button>'
  expect(ids(tabStops(host))).toBe('a early late slotted z')
})

test('a scroll area is a tab stop only while it holds none, and never against the page', async () => {
  const { stop } = watchTabStop(host, () => true)
  const shown = () => host.getAttribute('tabindex')
  expect(shown()).toBe('0')
  host.innerHTML = '<p><a href="#x">link</a></p>'
  await expect.poll(shown).toBe(null)
  host.querySelector('a')?.setAttribute('tabindex', '-1')
  await expect.poll(shown).toBe('0')
  host.tabIndex = 3
  host.innerHTML = '<button></button>'
  await Promise.resolve()
  expect(shown()).toBe('3')
  stop()
  expect(shown()).toBe('3')
})
