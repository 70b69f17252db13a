import { Text } from '#design/type/text.tsx'
import * as stylex from '@stylexjs/stylex'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'

/** What is wrong with the field above it. */
export const FieldIssue = ({ message }: { readonly message: string | undefined }) =>
  message && (
    <Text as="p" role="alert" variant="caption" className={`infra-field-error ${error}`}>
      {message}
    </Text>
  )

const styles = stylex.create({ error: { color: colorTokens.textDestructive } })
const { className: error } = stylex.props(styles.error)
