import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'

/** A server's rules, line by line as they were written. */
export const RulesBox = ({ className, children }: { readonly className?: string; readonly children: string }) => (
  <Text as="p" className={joinClassNames(box, className)}>
    {children}
  </Text>
)

const styles = stylex.create({
  box: {
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerMedium,
    padding: spaceTokens.size3,
    whiteSpace: 'pre-wrap',
  },
})
const { className: box } = stylex.props(styles.box)
