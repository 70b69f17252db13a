import { expect, test } from 'vitest'
import { numberArgument } from './number-argument.ts'

const volume = {
  called: 'Volume (c3)',
  kind: 'slider c3',
  value: 30 as unknown,
  min: 0 as unknown,
  max: 100 as unknown,
  canOpen: false,
}

test.each([
  [{}, '40', 40],
  [{}, '-1.5e1 °C', 'setValue on Volume (c3) takes a number from 0 to 100, not -15.'],
  [{}, '40%', 40],
  [{}, null, null],
  [{}, '1,000', 'slider c3 takes a number.'],
  [{}, 'loud', 'slider c3 takes a number.'],
  [{}, true, 'setValue on Volume (c3) takes a number.'],
  [{ max: undefined }, -1, 'setValue on Volume (c3) takes a number of 0 or more, not -1.'],
  [{ min: null }, 101, 'setValue on Volume (c3) takes a number of 100 or less, not 101.'],
  [{ canOpen: true }, '12 months', '12 months'],
  [{ value: [5] }, '40', [40]],
  [{ value: [5, 10] }, [10, 20], [10, 20]],
  [{ value: [5, 10] }, 10, 'setValue on Volume (c3) takes a list of 2 numbers, one for each thumb.'],
  [{ value: [5, 10] }, [10, 200], 'setValue on Volume (c3) takes a number from 0 to 100, not 200.'],
])('%j given %j', (taker, given, result) => {
  const read = () => numberArgument({ ...volume, ...taker }, given)
  if (typeof result === 'string' && result !== given) expect(read).toThrow(result)
  else expect(read()).toEqual(result)
})
