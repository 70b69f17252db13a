import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { type IconName, MwIcon } from './icon.tsx'

test('an icon is as large as its size says, or as the text around it', () => {
  const { host } = render(
    <p style={{ fontSize: 20 }}>
      <MwIcon name="search" />
      <MwIcon name="search" size="inline" weight="fill" />
    </p>,
  )
  const sizes = Array.from(host.querySelectorAll('svg'), icon => icon.getBoundingClientRect().width)
  expect(sizes).toEqual([16, 20])
})

test('an icon is hidden from screen readers unless the caller shows it', async () => {
  render(
    <>
      <MwIcon name="lock" role="img" aria-label="Private" />
      <MwIcon name="lock" role="img" aria-label="Locked" aria-hidden={undefined} />
    </>,
  )
  await expect.element(page.getByRole('img')).toHaveAccessibleName('Locked')
})

test.each(['spaceship', 'constructor', ''])('a bot that asks for the icon "%s" gets none', name => {
  expect(render(<MwIcon name={name as IconName} />).host.innerHTML).toBe('')
})
