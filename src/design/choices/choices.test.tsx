import { test } from 'vitest'
import { checkExamples } from '../testing/check-examples.tsx'
import * as toggle from './toggle.examples.tsx'

test.each(Object.entries({ toggle }))('everybody can use %s', (_, examples) => checkExamples(examples))
