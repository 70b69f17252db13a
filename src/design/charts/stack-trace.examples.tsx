import { Text } from '../type/text.tsx'
import { MwStackTraceSparkline } from './sparkline.tsx'
import { MwStackTraceFrame, MwStackTraceFrames, MwStackTraceMessage, StackTrace } from './stack-trace.tsx'

const VALUES = [3, 5, 4, 8, 6, 9, 12, 10]

export const examples = {
  'an error': (
    <StackTrace aria-label="Stack trace">
      <MwStackTraceMessage>TypeError: Cannot read properties of undefined (reading 'width')</MwStackTraceMessage>
      <MwStackTraceFrame location="src/shell/sidebar/sidebar-width.ts:42">restoreWidth</MwStackTraceFrame>
      <MwStackTraceFrames label="2 frames of libraries" defaultOpen>
        <MwStackTraceFrame library location="node_modules/react-dom/cjs/react-dom-client.production.js:5120">
          commitHookEffectListMount
        </MwStackTraceFrame>
        <MwStackTraceFrame library location="node_modules/react-dom/cjs/react-dom-client.production.js:6200">
          flushPassiveEffects
        </MwStackTraceFrame>
      </MwStackTraceFrames>
    </StackTrace>
  ),
  'charts in a text': (
    <Text>
      Growth <MwStackTraceSparkline values={VALUES} label="Growth of the last week" tone="success" /> and delays{' '}
      <MwStackTraceSparkline values={VALUES} label="Delays of the last week" variant="bars" tone="destructive" /> since
      Monday, nothing else <MwStackTraceSparkline values={[2, 2, 2]} label="The same each day" />
    </Text>
  ),
}
