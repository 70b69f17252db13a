import { expect, test } from 'vitest'
import {
  constrainCrop,
  type CropConstraints,
  type CropRect,
  fitCropToAspect,
  flipCrop,
  initialCrop,
  layoutCrop,
  normalizeCrop,
  resizeCrop,
  rotateCrop,
  sameCrop,
  turnedSize,
  zoomCrop,
} from './crop-geometry.ts'

const wide = { width: 1000, height: 500 }
const free: CropConstraints = { minWidth: 1, minHeight: 1, maxZoom: 10 }
const square = { ...free, aspect: 1 }
/** More than the picture has room for. */
const tooLarge = { ...square, minWidth: 600 }

const crop = (x: number, y: number, width: number, height: number, others: Partial<CropRect> = {}) =>
  normalizeCrop({ x, y, width, height, ...others })
const middle = crop(400, 150, 200, 100)

test.each<[string, CropRect, readonly number[]]>([
  ['the first crop leaves room for its handles', initialCrop(wide, square, 'box'), [300, 50, 400, 400]],
  ['the first crop fills a frame', initialCrop(wide, square, 'frame'), [250, 0, 500, 500]],
  ['zooming stops at the limit', zoomCrop(crop(250, 0, 500, 500), wide, 100, square), [475, 225, 50, 50]],
  [
    'zooming keeps its point in place',
    zoomCrop(crop(0, 0, 1000, 500), wide, 2, free, { x: 200, y: 0 }),
    [100, 0, 500, 250],
  ],
  ['no minimum exceeds the picture', zoomCrop(crop(250, 0, 500, 500), wide, 3, tooLarge), [250, 0, 500, 500]],
  ['a new aspect stays inside the picture', fitCropToAspect(crop(0, 0, 1000, 500), wide, tooLarge), [250, 0, 500, 500]],
  ['a new aspect keeps centre and zoom', fitCropToAspect(middle, wide, square), [450, 150, 100, 100]],
  ['a crop that is too large is cut', constrainCrop(crop(-20, 10, 2000, 2000), wide, free), [0, 0, 1000, 500]],
  ['a crop of another aspect is cut', constrainCrop(crop(10, 20, 300, 200), wide, square), [10, 20, 200, 200]],
  ['a dragged corner stops at the edge', resizeCrop(middle, wide, 'se', 900, 20, free), [400, 150, 600, 120]],
  ['a dragged corner keeps the aspect', resizeCrop(middle, wide, 'se', 100, 0, free, true), [400, 150, 300, 150]],
  [
    'rounding stays inside the picture',
    zoomCrop(crop(0, 0, 101, 101), { width: 101, height: 101 }, 2, free, { x: 101, y: 101 }),
    [50, 50, 51, 51],
  ],
])('%s', (_, { x, y, width, height }, expected) => expect([x, y, width, height]).toEqual(expected))

test('turning goes clockwise on the screen and around to the same crop, mirrored or not', () => {
  const corner = crop(0, 0, 100, 50, { flipX: true })
  const turned = rotateCrop(corner, wide, 1, free)
  expect(turned).toEqual({ x: 450, y: 0, width: 50, height: 100, rotation: 90, flipX: false, flipY: true })
  expect(rotateCrop(turned, wide, -1, free)).toEqual(corner)
  expect(rotateCrop(corner, wide, 4, free)).toEqual(corner)
})

test('after any turn the crop lies in the picture and keeps to its limits', () => {
  const narrow = { ...free, aspect: 4, minHeight: 100 }
  for (const turns of [1, 2, 3]) {
    const { x, y, width, height, rotation } = rotateCrop(crop(0, 0, 1000, 250), wide, turns, narrow)
    const room = turnedSize(wide, rotation)
    expect(width / height).toBeCloseTo(4, 1)
    expect(Math.min(x, y, room.width - x - width, room.height - y - height)).toBeGreaterThanOrEqual(0)
  }
})

test('mirroring keeps the part of the picture, and twice the crop', () => {
  const flipped = flipCrop(crop(10, 20, 100, 50), wide, 'horizontal')
  expect(flipped).toMatchObject({ x: 890, y: 20, flipX: true })
  expect(sameCrop(flipCrop(flipped, wide, 'horizontal'), crop(10, 20, 100, 50))).toBe(true)
})

test('the picture fits its box, or moves behind a selection that fills it', () => {
  const box = { left: 10, top: 0, width: 200, height: 200 }
  expect(layoutCrop(crop(250, 0, 500, 500), wide, box, 'box')).toEqual({
    scale: 0.2,
    image: { left: 10, top: 50, width: 200, height: 100 },
    selection: { left: 60, top: 50, width: 100, height: 100 },
  })
  expect(layoutCrop(crop(250, 0, 500, 500), wide, box, 'frame', 1)).toEqual({
    scale: 0.4,
    image: { left: -90, top: 0, width: 400, height: 200 },
    selection: { left: 10, top: 0, width: 200, height: 200 },
  })
})
