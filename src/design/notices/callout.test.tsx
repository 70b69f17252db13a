import '#design/sheets.css'
import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from './callout.tsx'

const notice = (width: number) => (
  <div style={{ width }}>
    <Callout variant="warning">
      <MwCalloutTitle>Title</MwCalloutTitle>
      <MwCalloutDescription>Description</MwCalloutDescription>
      <MwCalloutActions>
        <button>Undo</button>
      </MwCalloutActions>
    </Callout>
  </div>
)

test('buttons stand beside the text, and below it where it is narrow', () => {
  const { host, rerender } = render(notice(800))
  const place = () => {
    const [text, button] = ['p:last-of-type', 'button'].map(part => host.querySelector(part)?.getBoundingClientRect())
    return text && button && [button.left >= text.right, button.top >= text.bottom]
  }
  expect(place()).toEqual([true, false])
  rerender(notice(480))
  expect(place()).toEqual([false, true])
})

test.each([
  { name: 'the icon of its kind', props: { variant: 'destructive' as const }, icons: 1 },
  { name: 'none without a kind', props: {}, icons: 0 },
  { name: 'a given one', props: { icon: 'clock' as const }, icons: 1 },
  { name: 'none when told so', props: { variant: 'destructive' as const, icon: false as const }, icons: 0 },
])('it shows $name', ({ props, icons }) => {
  const { host } = render(<Callout {...props}>Text</Callout>)
  expect(host.querySelectorAll('svg')).toHaveLength(icons)
})
