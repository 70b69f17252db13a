import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, PointerEvent, SubmitEvent } from 'react'
import { Button, type ButtonProps } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { cornerStyles } from '#design/styles/corner-styles.ts'
import { styled } from '#design/styles/styled.tsx'
import { materialTokens, shadowTokens } from '#design/tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { FileItemGroup } from '../files/file-item.tsx'

/** How many characters before the limit the count shows. */
const NEAR_CHARS = 500
const FIELD = 'textarea, [contenteditable="true"]'

type FormProps = ComponentProps<'form'> & {
  /** One box holds everything, and the fields in it have none of their own. */
  readonly inline?: boolean
}

/** Gives the focus back to the field after a press on Send. */
export function ComposerForm({ inline = false, className, onSubmit, ...rest }: FormProps) {
  const { className: own } = stylex.props(styles.form, inline && [boxed, styles.inline])
  const submit = (event: SubmitEvent<HTMLFormElement>) => {
    onSubmit?.(event)
    const { activeElement } = document
    if (activeElement instanceof HTMLButtonElement && event.currentTarget.contains(activeElement))
      focusField(event.currentTarget)
  }
  // The second click of two meets a button that is off: it takes no focus, but the field loses its own.
  const release = ({ currentTarget, target }: PointerEvent<HTMLFormElement>) => {
    if (currentTarget.contains(target as Node) && document.activeElement === document.body) focusField(currentTarget)
  }
  return <form {...rest} onSubmit={submit} onPointerUp={release} className={joinClassNames(own, className)} />
}

const focusField = (form: HTMLFormElement) => form.querySelector<HTMLElement>(FIELD)?.focus({ preventScroll: true })

/** Holds the text field and the buttons at its end. */
export const ComposerBox = styled('div', () => stylex.props(boxed, styles.row))

export const ComposerBar = styled('div', () => stylex.props(styles.bar))

/** The GIF and the files that go with the text. */
export const ComposerAttachments = ({ className, ...rest }: ComponentProps<'div'>) => (
  <FileItemGroup {...rest} className={joinClassNames(attachments, className)} />
)

export const ComposerToolButton = (props: ButtonProps) => <Button variant="ghost" size="icon" tone="muted" {...props} />

/** `ready`: there is something to send. */
export const ComposerSendButton = ({ ready = false, ...rest }: ButtonProps & { readonly ready?: boolean }) => (
  <Button type="submit" variant="ghost" size="icon" tone={ready ? 'accent' : 'muted'} aria-label="Send" {...rest}>
    {rest.children ?? <MwIcon name="send" weight={ready ? 'fill' : 'regular'} />}
  </Button>
)

export const ComposerStopButton = (props: ButtonProps) => (
  <Button variant="ghost" size="icon" aria-label="Stop" data-agent-confirm="Stops this work" {...props}>
    {props.children ?? <MwIcon name="stop" />}
  </Button>
)

type CountProps = { readonly length: number; readonly max: number; readonly near?: number }

/** Tells how long the text is, once the limit comes near. */
export const ComposerCount = ({ length, max, near = NEAR_CHARS }: CountProps) =>
  length > max - near && (
    <span className={length > max ? countOver : note}>
      {length}/{max}
    </span>
  )

export const ComposerSending = () => (
  <span role="status" className={note}>
    Sending…
  </span>
)

const styles = stylex.create({
  form: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size2, margin: 0, minWidth: 0 },
  box: {
    backdropFilter: materialTokens.filterComposer,
    backgroundColor: materialTokens.surfaceComposer,
    borderColor: { default: colorTokens.borderDefault, ':focus-within': colorTokens.borderStrong },
    borderRadius: cornerTokens.cornerExtraLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxShadow: shadowTokens.elevationSmall,
    minWidth: 0,
  },
  inline: { gap: 0 },
  row: { alignItems: 'end', display: 'flex', gap: spaceTokens.size1, padding: spaceTokens.size1 },
  bar: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1, minWidth: 0 },
  attachments: { padding: spaceTokens.size2, paddingBlockEnd: spaceTokens.size1, width: '100%' },
  note: { color: colorTokens.textMuted, fontVariantNumeric: 'tabular-nums', whiteSpace: 'nowrap' },
  over: { color: colorTokens.textDestructive },
})

const boxed = [cornerStyles.smooth, styles.box]
const { className: attachments } = stylex.props(styles.attachments)
const { className: note } = stylex.props(typography.metadata, styles.note)
const { className: countOver } = stylex.props(typography.metadata, styles.note, styles.over)
