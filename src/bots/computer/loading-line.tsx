import { Spinner } from '#design/indicators/spinner.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'

export const LoadingLine = () => (
  <MwRow role="status" gap={1} padding={4}>
    <Spinner role="presentation" aria-label="" size="small" />
    <Text muted>Loading</Text>
  </MwRow>
)
