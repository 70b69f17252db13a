import { expect, test } from 'vitest'
import { legacyVerbLabel, stepWords } from './step-words.ts'

test.each([
  ['web.fetch', ['Read a web page', 'Reading a web page']],
  ['exec', ['Ran', 'Running']],
  ['do_thing', ['Used do thing', 'Using do thing']],
  ['constructor', ['Used constructor', 'Using constructor']],
])('%s reads %j', (tool, words) => expect(stepWords(tool)).toEqual(words))

test.each([
  ['channels.create general', false, 'Made #general'],
  ['channels.create #general', true, 'Making #general'],
  ['channels.create', false, 'Made a channel'],
  ['channels.archiveAll', false, 'Archive all (channels)'],
  ['dms.open', true, 'Opening a DM'],
])('“%s” reads %s', (argument, inProgress, label) => expect(legacyVerbLabel(argument, inProgress)).toBe(label))
