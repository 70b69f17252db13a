import { ref, themed, type Tokens } from './css-values.ts'
import { neutral } from './primitives.ts'

const OPAQUE = { base: 1, content: 1, overlay: 1, composer: 1 }

/** What gives way to a person's preferences and to a small window. */
export const preferences: Readonly<Record<string, Tokens>> = {
  '(prefers-reduced-transparency: reduce), (prefers-contrast: more)': {
    'color-border-input': themed(neutral(500), neutral(400)),
    material: {
      'background-field': {
        rest: themed(neutral(50), neutral(900)),
        hover: themed(neutral(50), neutral(800)),
      },
      opacity: OPAQUE,
      'blur-radius': { base: '0px', overlay: '0px', composer: '0px' },
    },
  },
  '(prefers-reduced-motion: reduce)': {
    'motion-duration': {
      highlight: '1ms',
      fast: '1ms',
      exit: '1ms',
      standard: '1ms',
      emphasis: '1ms',
      stagger: '0ms',
    },
  },
  // Below this width a phone would zoom in on a field whose text is smaller than 16px.
  '(min-width: 48rem)': {
    'typography-role-input': {
      'font-size': ref('semantic-font-size-14'),
      'line-height': ref('semantic-font-line-height-relaxed'),
    },
  },
}
