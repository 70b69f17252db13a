import { expect, test } from 'vitest'
import { cropToFile } from './crop-file.ts'
import { normalizeCrop } from './crop-geometry.ts'

const COLORS = { red: [255, 0, 0], lime: [0, 255, 0], blue: [0, 0, 255], yellow: [255, 255, 0] } as const

/** 40 by 20 pixels: red and lime above, blue and yellow below. */
function picture(): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = 40
  canvas.height = 20
  const context = canvas.getContext('2d')
  Object.keys(COLORS).forEach((color, index) => {
    if (!context) return
    context.fillStyle = color
    context.fillRect((index % 2) * 20, index < 2 ? 0 : 10, 20, 10)
  })
  return canvas
}

/** The colours of the file's quarters, row by row. */
async function quarters(file: File): Promise<readonly string[]> {
  const bitmap = await createImageBitmap(file)
  const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')
  context?.drawImage(bitmap, 0, 0)
  const nameAt = (x: number, y: number) => {
    const pixel = context?.getImageData(bitmap.width * x, bitmap.height * y, 1, 1).data ?? []
    if (pixel[3] === 0) return 'none'
    return Object.entries(COLORS).find(([, color]) => color.every((value, index) => value === pixel[index]))?.[0] ?? '?'
  }
  return [nameAt(0.25, 0.25), nameAt(0.75, 0.25), nameAt(0.25, 0.75), nameAt(0.75, 0.75)]
}
const all = normalizeCrop({ x: 0, y: 0, width: 40, height: 20 })
const turned = { ...all, width: 20, height: 40, rotation: 90 }

test.each([
  { name: 'as it is', crop: all, expected: ['red', 'lime', 'blue', 'yellow'] },
  { name: 'turned', crop: turned, expected: ['blue', 'red', 'yellow', 'lime'] },
  { name: 'turned, then mirrored', crop: { ...turned, flipX: true }, expected: ['red', 'blue', 'lime', 'yellow'] },
  { name: 'in part', crop: { ...all, x: 20, width: 20 }, expected: ['lime', 'lime', 'yellow', 'yellow'] },
])('a picture is written $name', async ({ crop, expected }) => {
  expect(await quarters(await cropToFile(picture(), crop))).toEqual(expected)
})

test('the file takes its size from what is given, and its name from the source', async () => {
  const blob = await (await fetch(picture().toDataURL())).blob()
  const source = new File([blob], 'me.holiday.png')
  const file = await cropToFile(source, { ...all, width: 30, height: 20 }, { type: 'image/webp', width: 512 })
  expect([file.name, file.type]).toEqual(['me.holiday.webp', 'image/webp'])
  const { width, height } = await createImageBitmap(file)
  expect([width, height]).toEqual([512, 341])
})

test('a circle leaves the corners empty', async () => {
  const file = await cropToFile(picture(), all, { shape: 'circle', width: 20, height: 20 })
  const context = new OffscreenCanvas(20, 20).getContext('2d')
  context?.drawImage(await createImageBitmap(file), 0, 0)
  expect(context?.getImageData(0, 0, 1, 1).data[3]).toBe(0)
  expect(await quarters(file)).toEqual(['red', 'lime', 'blue', 'yellow'])
})

test('an empty crop is refused before anything is loaded', async () => {
  await expect(cropToFile('/nowhere.png', { ...all, width: 0 })).rejects.toThrow(RangeError)
})
