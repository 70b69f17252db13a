import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useState } from 'react'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { visuallyHidden } from '../type/text-styles.ts'

type CopyProps = Omit<ComponentProps<typeof Button>, 'value' | 'children'> & {
  readonly value: string
  /** What the button is called. */
  readonly label: string
}

/** Copies a value, and says so until the person turns to something else. */
export function MwFactsCopyValue({ value, label, className, onClick, onBlur, onPointerLeave, ...rest }: CopyProps) {
  const [isCopied, setIsCopied] = useState(false)
  return (
    <Button
      aria-label={label}
      {...rest}
      variant="ghost"
      size="icon-extra-small"
      className={joinClassNames(button, typeof className === 'string' ? className : undefined)}
      onClick={(event, details) => {
        void copyText(value).then(setIsCopied)
        return onClick?.(event, details)
      }}
      onBlur={event => {
        setIsCopied(false)
        onBlur?.(event)
      }}
      onPointerLeave={event => {
        setIsCopied(false)
        onPointerLeave?.(event)
      }}
    >
      <MwIcon name={isCopied ? 'check' : 'copy'} className={isCopied ? copied : undefined} />
      {isCopied && (
        <span role="status" className={announced}>
          Copied
        </span>
      )}
    </Button>
  )
}

/** False where the page has no clipboard, or no right to it. */
async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}

const styles = stylex.create({
  // As high as the line beside it.
  button: { marginBlock: `calc(${spaceTokens.size1} * -1)` },
  copied: { color: colorTokens.textSuccess },
})

const { className: button } = stylex.props(styles.button)
const { className: copied } = stylex.props(styles.copied)
const { className: announced } = stylex.props(visuallyHidden)
