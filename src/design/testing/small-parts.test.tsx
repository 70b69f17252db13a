import { test } from 'vitest'
import * as icon from '../icons/icon.examples.tsx'
import * as badge from '../indicators/badge.examples.tsx'
import * as generativeLoader from '../indicators/generative-loader.examples.tsx'
import * as meter from '../indicators/meter.examples.tsx'
import * as progress from '../indicators/progress.examples.tsx'
import * as rollingNumber from '../indicators/rolling-number.examples.tsx'
import * as skeleton from '../indicators/skeleton.examples.tsx'
import * as spinner from '../indicators/spinner.examples.tsx'
import * as statusPill from '../indicators/status-pill.examples.tsx'
import * as unreadDot from '../indicators/unread-dot.examples.tsx'
import * as disclosure from '../layout/disclosure.examples.tsx'
import * as separator from '../layout/separator.examples.tsx'
import * as motion from '../motion/motion.examples.tsx'
import * as banner from '../notices/banner.examples.tsx'
import * as callout from '../notices/callout.examples.tsx'
import * as empty from '../notices/empty.examples.tsx'
import * as text from '../type/text.examples.tsx'
import { checkExamples } from './check-examples.tsx'

const parts = { icon, badge, generativeLoader, rollingNumber, skeleton, spinner, statusPill, unreadDot }
const all = { ...parts, progress, meter, separator, disclosure, motion, text, banner, callout, empty }

test.each(Object.entries(all))('everybody can use %s', (_, examples) => checkExamples(examples))
