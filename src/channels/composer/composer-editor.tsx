import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, memo, type Ref, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { colorTokens, dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import {
  createTokenInputController,
  TokenInputEditor,
  TokenInputRoot,
  TokenInputToken,
} from '#kit/text-entry/token-input/token-input-parts.tsx'
import type { TokenChangeDetails } from '#kit/text-entry/token-input/token-input-state.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { parseTokens, serializeTokens } from '#kit/text-entry/token-input/token-text.ts'
import type { Token, TokenInputValue } from '#kit/text-entry/token-input/token-value.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { composerHeight } from '#src/conversation/composer/composer-height.ts'
import { composerTexts } from '#src/conversation/composer/composer-texts.ts'
import { ReferenceChip } from '#src/conversation/text/reference-chip.tsx'
import { referenceTokens, referenceToToken, tokenToReference } from '#src/conversation/text/reference-links.ts'
import type { ComposerTrigger, Suggestion } from './composer-triggers.ts'
import { findTypedReference, tokenizeKnownReferences } from './known-references.ts'
import { SuggestionMenu } from './suggestion-menu.tsx'

type TextFieldController = ReturnType<typeof createTokenInputController>

/** How far back from the caret a name that was just typed may begin. */
const NAME_WINDOW = 120

type EditorProps = Pick<ComponentProps<typeof TokenInputEditor>, 'aria-label'> & {
  /** The message's text, with links for what it refers to. */
  readonly text: string
  /** `isTyped`: the person has done it, and not just names become chips. */
  readonly onTextChange: (text: string, isTyped: boolean) => void
  readonly triggers: readonly ComposerTrigger[]
  /** Gets a chosen suggestion; answering true puts nothing into the text. */
  readonly onChoose?: (suggestion: Suggestion) => boolean | void
  readonly onSubmit?: () => void
  readonly placeholder?: string
  readonly disabled?: boolean
  readonly maxLength?: number
  readonly controller?: TextFieldController
  readonly ref?: Ref<HTMLDivElement>
}

/** The text field of a message: people and places in it are chips. */
export function ComposerEditor(props: EditorProps) {
  const { text, triggers, maxLength = Infinity, onTextChange, onChoose, onSubmit, ...field } = props
  const [own] = useState(createTokenInputController)
  const { controller = own } = props
  /** What the field begins with is no step that could be undone. */
  const [kept] = useState(() => parseTokens(text, referenceTokens))
  /** As the field has it; the given text is another one when somebody else has changed it. */
  const known = useRef(text)
  const hasTyped = useRef(false)
  const isTaking = useRef(false)

  /** Names become chips also when who is here is known only later, unless the person writes by then. */
  const take = useEffectEvent((isNew: boolean) => {
    if (!isNew && hasTyped.current) return
    const value = isNew ? parseTokens(text, referenceTokens) : (controller.getValue() ?? [])
    const tokenized = tokenizeKnownReferences(value, triggers)
    if (!isNew && tokenized === value) return
    hasTyped.current = false
    isTaking.current = true
    controller.setValue(tokenized)
    isTaking.current = false
    known.current = controller.getText() ?? text
    if (known.current !== text) onTextChange(known.current, false)
  })
  useLayoutEffect(() => {
    if (text !== known.current) take(true)
  }, [text])
  useLayoutEffect(() => take(false), [triggers])

  // Typing must not draw the field and all its chips again.
  const handlers = useSteady({
    onChange(value: TokenInputValue, details: TokenChangeDetails) {
      if (isTaking.current) return
      const next = serializeTokens(value, referenceTokens)
      const isLonger = next.length > known.current.length
      if (isLonger && next.length > maxLength) {
        if (details.reason === 'paste' || details.reason === 'drop')
          defaultToaster.error(composerTexts.tooLong(maxLength))
        return details.cancel()
      }
      known.current = next
      if (details.reason === 'input-change') {
        hasTyped.current = true
        if (isLonger) queueMicrotask(() => chipTypedName(controller, triggers))
      }
      onTextChange(next, true)
    },
    onChoose: (suggestion: Suggestion) => onChoose?.(suggestion),
    onSubmit: () => onSubmit?.(),
  })
  return <TextField {...field} {...handlers} kept={kept} triggers={triggers} controller={controller} />
}

type FieldProps = Omit<EditorProps, 'text' | 'onTextChange' | 'maxLength'> & {
  readonly kept: TokenInputValue
  readonly onChange: (value: TokenInputValue, details: TokenChangeDetails) => void
}

const TextField = memo(function TextField(props: FieldProps) {
  const { kept, triggers, onChange, onChoose, onSubmit, disabled, controller, ...field } = props
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  return (
    <TokenInputRoot
      codec={referenceTokens}
      copy="label"
      defaultValue={kept}
      controller={controller}
      disabled={disabled}
      onValueChange={onChange}
      onSubmit={onSubmit}
      renderToken={renderToken}
    >
      {/* What somebody writes is nobody else's before it is sent. */}
      <div ref={setAnchor} data-follow-ignore="" {...stylex.props(styles.frame)}>
        <TokenInputEditor dir="auto" {...field} className={editor} />
      </div>
      <SuggestionMenu triggers={triggers} anchor={anchor} onChoose={onChoose} />
    </TokenInputRoot>
  )
})

const renderToken = (token: Token) => {
  const reference = tokenToReference(token)
  return (
    <TokenInputToken {...stylex.props(styles.chip)}>
      {reference ? <ReferenceChip reference={reference} interactive={false} /> : token.label}
    </TokenInputToken>
  )
}

/** Makes a chip of a name that the last typed character has ended. */
function chipTypedName({ editor: field, insert }: TextFieldController, triggers: readonly ComposerTrigger[]) {
  if (typeof field === 'function' || field.composing) return
  const before = field.textBefore(NAME_WINDOW)
  const typed = before && findTypedReference(before.text, triggers)
  if (!typed) return
  const end = before.offset + before.text.length
  const range = { start: before.offset + typed.start, end }
  insert([referenceToToken(typed.reference), before.text.slice(-1)], { at: range })
}

const styles = stylex.create({
  frame: { flexGrow: 1, minWidth: 0 },
  editor: {
    '::before': {
      color: colorTokens.textMuted,
      content: { default: 'none', ':is([data-empty])': 'attr(aria-placeholder)' },
      float: 'inline-start',
      height: 0,
      maxWidth: '100%',
      overflowX: 'clip',
      overflowY: 'visible',
      pointerEvents: 'none',
      textOverflow: 'ellipsis',
      whiteSpace: 'nowrap',
    },
    caretColor: colorTokens.backgroundAccent,
    color: { default: colorTokens.textDefault, ':is([data-disabled])': colorTokens.textMuted },
    // Chromium forgets the line of an empty field when the layout around it changes.
    minHeight: dimensionTokens.heightMedium,
    outline: 'none',
    overflowWrap: 'anywhere',
    overscrollBehavior: 'contain',
    // One line is as high as the buttons beside it.
    paddingBlock: `calc((${dimensionTokens.heightMedium} - 1lh) / 2)`,
    whiteSpace: 'pre-wrap',
  },
  chip: { borderRadius: '0.25em', outline: { default: 'none', ':is([data-selected])': '2px solid Highlight' } },
})
const { className: editor } = stylex.props(typography.conversation, composerHeight.grows, styles.editor)
