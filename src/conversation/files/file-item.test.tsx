import { test } from 'vitest'
import { checkExamples } from '#design/testing/check-examples.tsx'
import * as fileItemExamples from './file-item.examples.tsx'

test('everybody can use it in each of its states', () => checkExamples(fileItemExamples))
