import * as stylex from '@stylexjs/stylex'
import { cornerTokens, motionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'

const COLORS = ['#0b6bcb', '#1f7a1f', '#9a5b13', '#c41c1c', '#7a3ff2', '#0f7b7b', '#b5420a', '#9333a8'] as const

/** All of them can be read under white text. */
export const randomColor = (): string => COLORS[Math.floor(Math.random() * COLORS.length)] ?? COLORS[0]

const textOr = (value: unknown, otherwise: string) => (typeof value === 'string' && value ? value : otherwise)

/** Shows where somebody else writes. */
export function collaboratorCaret(user: Readonly<Record<string, unknown>>): HTMLElement {
  const name = textOr(user.name, 'Collaborator')
  const kind = textOr(user.kind, 'person')
  const given = textOr(user.color, '')
  const caret = document.createElement('span')
  caret.className = caretLook
  caret.style.setProperty('--tint', /^#[\da-f]{6}$/i.test(given) ? given : randomColor())
  Object.assign(caret.dataset, { collaboratorCaret: 'true', collaboratorName: name, collaboratorKind: kind })
  const label = document.createElement('span')
  label.className = labelLook
  label.textContent = kind === 'person' ? name : `${name} · AI`
  caret.append(label)
  return caret
}

const fade = stylex.keyframes({ to: { opacity: 0 } })

const styles = stylex.create({
  caret: {
    borderColor: 'var(--tint)',
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: strokeTokens.widthOutline,
    height: '1lh',
    marginInlineStart: `calc(${strokeTokens.widthOutline} / -2)`,
    pointerEvents: 'none',
    // Home and End would stop at a caret that is a part of the line.
    position: 'absolute',
  },
  label: {
    // It lies over words of others.
    animationDelay: '3s',
    animationDuration: motionTokens.durationStandard,
    animationFillMode: 'forwards',
    animationName: fade,
    backgroundColor: 'var(--tint)',
    borderRadius: cornerTokens.cornerSmall,
    color: 'white',
    insetBlockEnd: '100%',
    insetInlineStart: 0,
    paddingInline: spaceTokens.size1,
    position: 'absolute',
    userSelect: 'none',
    whiteSpace: 'nowrap',
  },
})
const { className: caretLook = '' } = stylex.props(styles.caret)
const { className: labelLook = '' } = stylex.props(typography.caption, styles.label)
