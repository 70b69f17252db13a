import { expect, test, vi } from 'vitest'
import { createListeners } from './listeners.ts'

test('everybody hears, whoever throws, stops or comes meanwhile', () => {
  const reported = vi.spyOn(console, 'error').mockReturnValue()
  const { add, tell, count } = createListeners<[string]>()
  const heard: string[] = []
  add(() => {
    throw new Error('broken')
  })
  const stops: (() => void)[] = []
  add(word => {
    for (const stop of stops.splice(0)) stop()
    add(late => heard.push(`late ${late}`))
    heard.push(`first ${word}`)
  })
  const twice = (word: string) => heard.push(`twice ${word}`)
  const stop = add(twice)
  add(twice)
  stop()
  stops.push(add(word => heard.push(`stopped ${word}`)))

  tell('a')
  expect(heard).toEqual(['first a', 'twice a'])
  expect(reported).toHaveBeenCalledOnce()
  expect(count()).toBe(4)
})
