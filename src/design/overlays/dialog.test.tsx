import '#design/sheets.css'
import type { ComponentProps } from 'react'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwDialogBody, MwDialogTitle } from './dialog-parts.tsx'
import * as dialogExamples from './dialog.examples.tsx'
import { MwDialogContent } from './dialog.tsx'

const dialog = page.getByRole('dialog')
const root = document.documentElement
const styleOf = (element: Element) => getComputedStyle(element)

afterEach(() => page.viewport(414, 896))

test('everybody can use it in each of its states', () => checkExamples(dialogExamples))

const show = (props: ComponentProps<typeof MwDialogContent>) => {
  root.classList.add('reduce-motion')
  return render(
    <DialogRoot defaultOpen>
      <MwDialogContent aria-label="Settings" {...props}>
        {props.children ?? <MwDialogTitle>Title</MwDialogTitle>}
      </MwDialogContent>
    </DialogRoot>,
  )
}

test.each<[props: ComponentProps<typeof MwDialogContent>, width: number, expected: Partial<CSSStyleDeclaration>]>([
  [{}, 1200, { width: '512px', padding: '24px', flexDirection: 'column' }],
  [{ flush: true }, 1200, { width: '512px', padding: '0px', gap: '0px' }],
  [{}, 400, { width: '368px' }],
  [{ size: 'large' }, 1200, { height: '704px', flexDirection: 'row', borderTopWidth: '1px' }],
  [{ size: 'large' }, 640, { width: '608px', flexDirection: 'column', borderTopWidth: '0px', borderRadius: '0px' }],
  [{ size: 'full' }, 1200, { width: '1136px', height: '836px' }],
])('%o in a window of %i pixels is %o', async (props, width, expected) => {
  await page.viewport(width, 900)
  show(props)
  expect(styleOf(dialog.element())).toMatchObject(expected)
})

test.each<[props: ComponentProps<typeof MwDialogContent>, top: number, height: number]>([
  [{ children: <div style={{ flexShrink: 0, height: 900 }} /> }, 56, 528],
  [{ size: 'large' }, 56, 528],
  [{ size: 'full' }, 72, 496],
  [{ size: 'full', inline: true }, 32, 536],
])('below the bar of a low window, %o begins at %i and is %i high', async (props, top, height) => {
  await page.viewport(1200, 600)
  root.style.setProperty('--window-bar-h', '40px')
  show(props)
  const { offsetTop, offsetHeight } = dialog.element() as HTMLElement
  root.style.removeProperty('--window-bar-h')
  expect([offsetTop, offsetHeight]).toEqual([top, height])
})

test('the title leaves room for the close button, where there is one', async () => {
  const { unmount } = show({})
  const withButton = styleOf(page.getByRole('heading').element()).paddingInlineEnd
  await userEvent.click(page.getByRole('button', { name: 'Close' }))
  await expect.element(dialog).not.toBeInTheDocument()
  unmount()
  show({ showCloseButton: false })
  expect([withButton, styleOf(page.getByRole('heading').element()).paddingInlineEnd]).toEqual(['30px', '0px'])
})

test('a long text scrolls to the edge of the dialog unless something follows', () => {
  const body = <MwDialogBody data-testid="body">Text</MwDialogBody>
  const gapBelow = () => {
    const [outer, inner] = [dialog, page.getByTestId('body')].map(part => part.element().getBoundingClientRect().bottom)
    return Math.round((outer ?? 0) - (inner ?? 0))
  }
  const { unmount } = show({ children: body })
  expect(gapBelow()).toBe(1)
  // The dialog itself must not scroll too.
  expect(dialog.element().scrollHeight).toBe(dialog.element().clientHeight)
  unmount()
  show({
    children: (
      <>
        {body}
        <p>More</p>
      </>
    ),
  })
  expect(gapBelow()).toBeGreaterThan(24)
})
