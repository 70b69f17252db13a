import * as stylex from '@stylexjs/stylex'
import { MwHeading } from '#design/type/heading.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { dimensionTokens, motionTokens } from '#design/tokens/tokens.stylex.ts'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MutedText, Note } from '../type/text.tsx'
import { wholeScreen } from './whole-screen.ts'

type LoadingScreenProps = {
  /** It takes so long that the connection may be at fault. */
  readonly slow?: boolean
  readonly message?: string
}

export const LoadingScreen = ({ slow = false, message }: LoadingScreenProps) => (
  <main {...stylex.props(wholeScreen, styles.late)}>
    <Spinner size="large" />
    {!slow && message && <MutedText>{message}</MutedText>}
    {slow && (
      <MwStack gap={1} align="center" className={stylex.props(styles.slow).className}>
        <MwHeading level="h1">Can't reach harborloom</MwHeading>
        <Note>Check your internet connection. harborloom keeps trying and opens as soon as it's back.</Note>
      </MwStack>
    )}
  </main>
)

const fadeIn = stylex.keyframes({ from: { opacity: 0 } })

const styles = stylex.create({
  // Most waits are over before anybody should see them.
  late: {
    animationDelay: motionTokens.durationWaitDelay,
    animationDuration: motionTokens.durationStandard,
    animationFillMode: 'backwards',
    animationName: fadeIn,
  },
  slow: {
    animationDuration: motionTokens.durationEmphasis,
    animationName: fadeIn,
    maxWidth: dimensionTokens.widthContentNarrow,
    textAlign: 'center',
  },
})
