import { expect, test } from 'vitest'
import { resetPopoverStyles } from './popover-reset.ts'

test("a popup in the top layer has nothing of the browser's look, and its backdrop covers the page", () => {
  const add = (slot: string) => {
    const element = document.body.appendChild(document.createElement('div'))
    element.dataset.slot = slot
    element.popover = 'manual'
    element.showPopover()
    return element
  }
  const [popup, backdrop] = [add('card-content'), add('card-backdrop')]
  expect(getComputedStyle(popup).borderWidth).not.toBe('0px')
  resetPopoverStyles(document, ['[data-slot="card-content"]'])
  resetPopoverStyles(document, ['[data-slot="card-backdrop"]'])
  expect(getComputedStyle(popup).borderWidth).toBe('0px')
  expect(popup.offsetWidth).toBe(0)
  expect(backdrop.offsetWidth).toBe(innerWidth)
  popup.remove()
  backdrop.remove()
})
