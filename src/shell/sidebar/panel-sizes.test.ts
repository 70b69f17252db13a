import { expect, test } from 'vitest'
import { panelSizes } from './panel-sizes.ts'

const none: Readonly<Record<string, number>> = {}
const wide: typeof none = { navigation: 400, members: 400, side: 640 }

test.each([
  { window: 2000, stored: none, open: true, widths: [244, 248, 420] },
  { window: 2000, stored: wide, open: true, widths: [400, 400, 640] },
  { window: 2000, stored: { ...none, navigation: 10, members: 900 }, open: true, widths: [212, 400, 420] },
  { window: 1200, stored: wide, open: true, widths: [320, 200, 320] },
  { window: 1200, stored: wide, open: false, widths: [320, 400, 520] },
  { window: 800, stored: wide, open: true, widths: [212, 200, 320] },
])('in a window of $window pixels panels leave room for the conversation', ({ window, stored, open, widths }) => {
  const { navigation, members, side } = panelSizes(window, stored, open)
  expect([navigation.width, members.width, side.width]).toEqual(widths)
})
