import { expect, test } from 'vitest'
import { collapsibleAtHandle, handleRanges, keyDelta, layoutValues } from './handle-values.ts'
import { carryOverLayout, initialLayout, normalizeLayout, resizePanelTo } from './layouts.ts'
import { moveHandle } from './move-handle.ts'
import { panelConstraints, type PanelProps, panelSize } from './panel-constraints.ts'
import { readSavedLayout, saveLayout } from './saved-layouts.ts'

const limits = (...panels: readonly PanelProps[]) => panels.map(props => panelConstraints(props, 1000))
const free = {}
const folding = { collapsible: true, minSize: 20 }
const rounded = (layout: readonly number[]) => layout.map(size => Math.round(size * 100) / 100)

test.each<[string, string | number | undefined, number | undefined]>([
  ['a number', 30, 30],
  ['a percentage', '30%', 30],
  ['pixels', '300px', 30],
  ['rem, with blanks', '10rem ', 16],
  ['something else', 'auto', undefined],
  ['nothing', undefined, undefined],
])('reads %s', (_, size, percent) => expect(panelSize(size, 1000)).toBe(percent))

test('pixels mean nothing while the group has no length', () => {
  expect(panelConstraints({ minSize: '300px', maxSize: 10 }, 0)).toMatchObject({ min: 0, max: 10 })
  expect(panelConstraints({ minSize: '300px', maxSize: 10 }, 1000)).toMatchObject({ min: 30, max: 30 })
})

test.each<[string, PanelProps[], number[], [number, number], number, number[]]>([
  ['gives and takes', [free, free], [50, 50], [0, 10], 0.5, [60, 40]],
  ['goes on into the next panel', [free, { minSize: 20 }, free], [40, 25, 35], [0, 15], 0.5, [55, 20, 25]],
  ['stops at a limit', [{ maxSize: 60 }, free], [50, 50], [0, 30], 0.5, [60, 40]],
  ['leaves a panel open just before half way', [folding, free], [50, 50], [0, -39], 0.5, [20, 80]],
  ['shuts it after that', [folding, free], [50, 50], [0, -41], 0.5, [0, 100]],
  ['keeps it shut just before half way', [folding, free], [0, 100], [0, 10], 0.5, [0, 100]],
  ['opens it after that', [folding, free], [0, 100], [0, 11], 0.5, [20, 80]],
  ['shuts a panel by one key', [folding, free], [20, 80], [0, -1], 1, [0, 100]],
  ['opens it by one key', [folding, free], [0, 100], [0, 1], 1, [20, 80]],
  ['frees no more than there is room for', [folding, { maxSize: 85 }], [25, 75], [0, -20], 0.5, [20, 80]],
])('a handle %s', (_, panels, layout, [handle, delta], threshold, next) => {
  expect(rounded(moveHandle(layout, limits(...panels), handle, delta, threshold))).toEqual(next)
})

test('a handle that stays protects the panels behind it', () => {
  const three = limits(free, { minSize: 30 }, free)
  const layout = [40, 30, 30]
  expect(moveHandle(layout, three, 0, 10, 0.5, [false, true])).toBe(layout)
  expect(moveHandle([30, 40, 30], limits(free, free, free), 1, -60, 0.5, [true, false])).toEqual([30, 0, 70])
})

test.each<[string, PanelProps[], number[], number[]]>([
  ['what makes less than 100', [free, free], [30, 30], [50, 50]],
  ['what breaks a limit', [{ maxSize: 60 }, free], [90, 30], [60, 40]],
  ['what can’t be met', [{ maxSize: 30 }, { maxSize: 30 }], [50, 50], [30, 70]],
  ['panels that need more than there is', [{ minSize: 70 }, { minSize: 70 }], [50, 50], [70, 30]],
  ['a collapsed panel', [folding, free, free], [5, 40, 40], [0, 52.94, 47.06]],
])('normalises %s', (_, panels, layout, next) => {
  expect(rounded(normalizeLayout(layout, limits(...panels)))).toEqual(next)
})

test('panels that come and go leave the others their proportions', () => {
  expect(initialLayout(limits({ defaultSize: 40 }, free, free))).toEqual([40, 30, 30])
  const three = limits(free, { defaultSize: 40 }, free)
  expect(rounded(carryOverLayout(['a', 'b'], [25, 75], ['a', 'new', 'b'], three))).toEqual([15, 40, 45])
  expect(rounded(carryOverLayout(['a'], [100], ['b', 'c'], limits(free, free)))).toEqual([50, 50])
})

test('a panel gets a size by the handle that brings it nearer', () => {
  const three = limits(free, free, { minSize: 30 })
  expect(resizePanelTo([30, 30, 40], three, 1, 40)).toEqual([30, 40, 30])
  expect(resizePanelTo([30, 30, 40], three, 1, 60)).toEqual([0, 60, 40])
  expect(resizePanelTo([30, 30, 40], three, 1, 60, 0.5, [true])).toEqual([30, 40, 30])
})

test('handles know how far they can go', () => {
  const plain = limits({ minSize: 10 }, { minSize: 10, maxSize: 50 }, { minSize: 20 })
  expect(handleRanges([30, 40, 30], plain)).toEqual([
    { min: 20, max: 70 },
    { min: 10, max: 50 },
  ])
  expect(handleRanges([30, 40, 30], plain, [false, true])[0]).toEqual({ min: 20, max: 60 })
  expect(handleRanges([30, 70], limits(folding, { minSize: 10 }))).toEqual([{ min: 0, max: 90 }])
  expect([0, 1].map(at => collapsibleAtHandle(limits(free, folding, free), at))).toEqual([1, 1])
  expect(collapsibleAtHandle(limits(free, free), 0)).toBeUndefined()

  const state = { layout: [30, 70], ids: ['a', 'b'], constraints: limits(free, free), handles: { h: 0, last: 1 } }
  const first = layoutValues({ ...state, handleValues: {} }, [])
  expect(first.handleValues).toEqual({ h: { panel: 'a', now: 30, min: 0, max: 100, disabled: false } })
  expect(layoutValues({ ...state, ...first }, []).handleValues.h).toBe(first.handleValues.h)
})

test.each<[string, object, number | undefined]>([
  ['ArrowRight', {}, 1],
  ['ArrowRight', { rtl: true, shiftKey: true }, -10],
  ['ArrowDown', {}, undefined],
  ['ArrowDown', { vertical: true }, 1],
  ['Home', {}, -30],
  ['End', {}, 50],
])('%s with %o moves a handle by %s', (key, given, delta) => {
  const keys = { vertical: false, rtl: false, step: 1, largeStep: 10, shiftKey: false, ...given }
  const [constraints = panelConstraints({}, 0)] = limits({ ...folding, maxSize: 80 })
  expect(keyDelta(key, keys, { size: 30, constraints })).toBe(delta)
})

test('layouts are saved for each set of panels', () => {
  const items = new Map<string, string>()
  const storage = {
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, text: string) => items.set(key, text),
  }
  saveLayout('chat', ['a', 'b'], [100 / 3, 200 / 3], storage)
  saveLayout('chat', ['a'], [100], storage)
  expect(items.get('ui-sdk-resizable:chat')).toBe('{"a,b":[33.333,66.667],"a":[100]}')
  expect(readSavedLayout('chat', ['a', 'b'], storage)).toEqual([33.333, 66.667])
  for (const broken of ['{"a,b":[1]}', '{"a,b":[1,null]}', '[]', 'nonsense']) {
    items.set('ui-sdk-resizable:chat', broken)
    expect(readSavedLayout('chat', ['a', 'b'], storage)).toBeUndefined()
  }
  const full = { ...storage, setItem: () => { throw new Error('full') } } // prettier-ignore
  expect(() => saveLayout('chat', ['a'], [100], full)).not.toThrow()
})
