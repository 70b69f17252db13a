import '#design/sheets.css'
import { test } from 'vitest'
import { checkExamples } from '../testing/check-examples.tsx'
import * as timelineExamples from './timeline.examples.tsx'

test('everybody can use it in each of its states', () => checkExamples(timelineExamples))
