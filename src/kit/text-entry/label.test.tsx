import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { LabelRoot } from './label.ts'

const Rating = (props: { 'aria-label'?: string; 'aria-labelledby'?: string }) => (
  <div id="rating" role="slider" aria-valuenow={3} tabIndex={0} {...props} />
)

test('labels name a control that the browser cannot label, in the order of the page', async () => {
  const Page = ({ isLate, name }: { isLate?: boolean; name?: string }) => (
    <>
      <LabelRoot id="first" htmlFor="rating">
        Rating
      </LabelRoot>
      {!isLate && <Rating aria-label={name} />}
      <LabelRoot id="second" htmlFor="rating">
        of the film
      </LabelRoot>
    </>
  )
  const { rerender } = render(<Page isLate />)
  await new Promise(resolve => setTimeout(resolve))
  rerender(<Page />)
  const control = page.getByRole('slider')
  await expect.element(control).toHaveAttribute('aria-labelledby', 'first second')
  await userEvent.click(page.getByText('of the film'))
  expect(document.activeElement?.id).toBe('rating')
  rerender(<Page name="Own" />)
  await expect.element(control).not.toHaveAttribute('aria-labelledby')
})

test('a name that the page gives stays', async () => {
  render(
    <>
      <LabelRoot htmlFor="rating">Rating</LabelRoot>
      <Rating aria-labelledby="own" />
    </>,
  )
  await userEvent.click(page.getByText('Rating'))
  expect(page.getByRole('slider').element().getAttribute('aria-labelledby')).toBe('own')
})

test('a native control gets one click, and a control inside the label keeps its own', async () => {
  const clicks: string[] = []
  render(
    <>
      <LabelRoot>
        Native <input type="checkbox" onClick={() => clicks.push('native')} />
      </LabelRoot>
      <LabelRoot>
        <b>Custom</b> <div role="switch" aria-checked="false" tabIndex={0} onClick={() => clicks.push('custom')} />
        <a href="#more">More</a>
      </LabelRoot>
    </>,
  )
  await userEvent.click(page.getByText('Native'), { position: { x: 5, y: 5 } })
  await userEvent.click(page.getByText('Custom'))
  await userEvent.click(page.getByText('More'))
  expect(clicks).toEqual(['native', 'custom'])
  expect(location.hash).toBe('#more')
})
