import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { colorTokens, dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { Note } from '../type/text.tsx'
import { wholeScreen } from './whole-screen.ts'

export const ErrorScreen = ({ onReload }: { readonly onReload: () => void }) => (
  <main {...stylex.props(wholeScreen)}>
    <MwIcon name="warning" size="large" className={stylex.props(styles.icon).className} />
    <MwStack gap={1} align="center" className={stylex.props(styles.text).className}>
      <MwHeading level="h1">Something went wrong</MwHeading>
      <Note>harborloom hit a problem showing this. Reloading usually fixes it, and your messages are safe.</Note>
    </MwStack>
    <Button onClick={onReload}>Reload</Button>
  </main>
)

const styles = stylex.create({
  icon: { color: colorTokens.textWarning },
  text: { maxWidth: dimensionTokens.widthContentNarrow, textAlign: 'center' },
})
