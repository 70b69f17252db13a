import { test } from 'vitest'
import { checkExamples } from '../testing/check-examples.tsx'
import * as checkbox from './checkbox.examples.tsx'
import * as segmentedControl from './segmented-control.examples.tsx'
import * as select from './select.examples.tsx'
import * as slider from './slider.examples.tsx'
import * as switchControl from './switch.examples.tsx'
import * as toggle from './toggle.examples.tsx'

test.each(Object.entries({ checkbox, segmentedControl, select, slider, switchControl, toggle }))(
  'everybody can use %s',
  (_, examples) => checkExamples(examples),
)
