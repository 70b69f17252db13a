import '#design/sheets.css'
import { test } from 'vitest'
import { checkExamples } from '../testing/check-examples.tsx'
import * as tableExamples from './table.examples.tsx'

test('everybody can use it in each of its states', () => checkExamples(tableExamples))
