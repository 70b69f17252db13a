import '../sheets.css'
import axe from 'axe-core'
import { expect } from 'vitest'
import { mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { Example } from './example.tsx'
import type { Examples, ExamplesModule } from './examples.ts'

/** These are about whole pages. */
const PAGE_RULES = [
  'bypass',
  'document-title',
  'heading-order',
  'html-has-lang',
  'landmark-main-is-top-level',
  'landmark-no-duplicate-banner',
  'landmark-no-duplicate-contentinfo',
  'landmark-no-duplicate-main',
  'landmark-one-main',
  'landmark-unique',
  'page-has-heading-one',
  'region',
]
/** Keys reach whatever scrolls in Chromium, without a tab stop of its own. */
const BROWSER_RULES = ['scrollable-region-focusable']
/** A description may be as weak as the disabled control that it belongs to. */
const OF_DISABLED = '[data-slot="field-description"][data-disabled]'
/** The pointer stays where the last test has left it, and what lies under it has other colours. */
const OUTSIDE = [-9, -9] as const
/** Previews last a moment or are weak on purpose, in the colours that the tokens give them. */
const judged = { include: ['body'], exclude: ['[data-preview]', OF_DISABLED, 'vite-error-overlay'] }

/**
 * Fails with what axe finds in any of a component's examples, in light and in dark colours. What the product's own
 * wording breaks can be let through, and what comes late be waited for.
 */
export async function checkExamples(
  { examples, coveringExamples = {} }: ExamplesModule,
  letThrough: readonly string[] = [],
  ready = async () => {},
): Promise<void> {
  const off = [...PAGE_RULES, ...BROWSER_RULES, ...letThrough]
  const rules = Object.fromEntries(off.map(rule => [rule, { enabled: false }]))
  const faults = await faultsIn(examples, rules, ready)
  for (const [label, example] of Object.entries(coveringExamples))
    faults.push(...(await faultsIn({ [label]: example }, rules, ready)))
  expect(faults).toEqual([])
}

async function faultsIn(examples: Examples, rules: axe.RuleObject, ready: () => Promise<void>): Promise<string[]> {
  const root = document.documentElement
  const { unmount } = render(
    Object.entries(examples).map(([label, example]) => (
      <div key={label} data-example={label}>
        <Example of={example} />
      </div>
    )),
  )
  await ready()
  await mouse.move(OUTSIDE)
  root.classList.add('reduce-motion') // colours on their way to others can't be judged
  const faults: string[] = []
  for (const theme of ['light', 'dark']) {
    root.dataset.theme = theme
    await settled()
    const { violations } = await axe.run(judged, { rules, elementRef: true, resultTypes: ['violations'] })
    for (const { id, nodes } of violations) {
      for (const { element, html, failureSummary } of nodes) {
        const label = element?.closest('[data-example]')?.getAttribute('data-example')
        faults.push(`${theme}, ${label ?? 'outside'}: ${id}: ${failureSummary}\n${html}`)
      }
    }
  }
  delete root.dataset.theme
  root.classList.remove('reduce-motion')
  unmount()
  return faults
}

/** Once nothing is on its way any more, apart from what goes on for ever. */
async function settled() {
  let ending: readonly Animation[]
  do {
    await new Promise(resolve => requestAnimationFrame(resolve))
    ending = document
      .getAnimations()
      .filter(({ playState }) => playState === 'running')
      .filter(({ timeline }) => timeline instanceof DocumentTimeline) // others go with a scroll position
      .filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    await Promise.allSettled(ending.map(({ finished }) => finished))
  } while (ending.length > 0) // code that comes late brings styles, with which some begin anew
}
