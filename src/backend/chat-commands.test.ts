import { expect, test } from 'vitest'
import { BOT_COMMAND, BRIEF_COMMAND, CATCH_UP_COMMAND } from './chat-commands.ts'

test.each<[RegExp, string, string?]>([
  [BOT_COMMAND, '/BOT'],
  [BOT_COMMAND, '/bot \n one\ntwo ', 'one\ntwo '],
  [CATCH_UP_COMMAND, '/catchup'],
  [CATCH_UP_COMMAND, '/Catch UP  '],
  [BRIEF_COMMAND, '/brief'],
  [BRIEF_COMMAND, '/brief   refresh ', 'refresh'],
])('%s takes %j', (command, text, asked) => {
  expect(command.test(text)).toBe(true)
  expect(command.exec(text)?.[1]).toBe(asked)
})

test.each([
  [BOT_COMMAND, '/bots'],
  [BOT_COMMAND, 'say /bot'],
  [CATCH_UP_COMMAND, '/catch  up'],
  [CATCH_UP_COMMAND, '/catch up now'],
  [BRIEF_COMMAND, '/brief maybe'],
  [BRIEF_COMMAND, '/brief on off'],
])('%s leaves %j', (command, text) => expect(command.test(text)).toBe(false))
