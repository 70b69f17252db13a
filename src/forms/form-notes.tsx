import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'

type NoteProps = { readonly children?: ReactNode }

/** A quiet word below a field. */
export const FormHint = ({ children }: NoteProps) => <Meta as="p">{children}</Meta>

/** Why the form couldn't be sent; nothing while it has no text. */
export const FormError = ({ children }: NoteProps) =>
  children ? (
    <Text as="p" role="alert" className={stylex.props(styles.error).className}>
      {children}
    </Text>
  ) : null

const styles = stylex.create({ error: { color: colorTokens.textDestructive } })
