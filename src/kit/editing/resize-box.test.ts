import { expect, it } from 'vitest'
import { type Box, resizeBox, type ResizeHandle, type ResizeLimits } from './resize-box.ts'

const bounds = { left: 0, top: 0, right: 120, bottom: 200 }
const box = { x: 0, y: 0, width: 100, height: 50 }
const inner = { x: 20, y: 20, width: 40, height: 40 }

it.each<[string, Box, ResizeHandle, number, number, ResizeLimits, readonly number[]]>([
  ['moves inside its bounds', box, 'move', 30, -5, { bounds }, [20, 0, 100, 50]],
  ['grows by a corner', inner, 'nw', -10, -5, {}, [10, 15, 50, 45]],
  ['stops at its bounds', inner, 'nw', -90, -5, { bounds }, [0, 15, 60, 45]],
  ['keeps its smallest size', inner, 'w', 90, 0, { min: { width: 10, height: 10 } }, [50, 20, 10, 40]],
  ['keeps its largest size', inner, 's', 0, 90, { max: { width: 99, height: 60 } }, [20, 20, 40, 60]],
  ['keeps its aspect by the larger change', box, 'se', 30, 0, { aspect: 2 }, [0, 0, 130, 65]],
  ['keeps its aspect at its bounds', box, 'se', 30, 0, { aspect: 2, bounds }, [0, 0, 120, 60]],
  ['grows around its centre by a side', inner, 'e', 20, 0, { aspect: 1 }, [20, 10, 60, 60]],
  ['has no more room than its centre leaves', inner, 'e', 90, 0, { aspect: 1, bounds }, [20, 0, 80, 80]],
  ['grows from nothing', { ...inner, width: 0, height: 0 }, 'se', 10, 30, { aspect: 1 }, [20, 20, 30, 30]],
])('a box %s', (_, from, handle, dx, dy, limits, expected) => {
  const { x, y, width, height } = resizeBox(from, handle, dx, dy, limits)
  expect([x, y, width, height]).toEqual(expected)
})
