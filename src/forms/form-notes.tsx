import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'

type NoteProps = { readonly children?: ReactNode }

/** A quiet word below a field. */
export const FormHint = ({ children }: NoteProps) => (
  <Text as="p" variant="metadata" muted>
    {children}
  </Text>
)

/** Why the form couldn't be sent; nothing while it has no text. */
export const FormError = ({ children }: NoteProps) =>
  children ? (
    <Text as="p" role="alert" className={stylex.props(styles.error).className}>
      {children}
    </Text>
  ) : null

const styles = stylex.create({ error: { color: colorTokens.textDestructive } })
