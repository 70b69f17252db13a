import { expect, test } from 'vitest'
import { labelColor } from './label-color.ts'

test('a label keeps its colour however it is written', () => {
  expect(['abc', ' ABC '].map(labelColor)).toEqual(['teal', 'teal'])
})
