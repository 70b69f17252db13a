import { MwRow, MwStack } from './stacks.tsx'
import { Separator } from './separator.tsx'

export const examples = {
  horizontal: (
    <MwStack>
      above
      <Separator />
      below
    </MwStack>
  ),
  vertical: (
    <MwRow>
      before
      <Separator orientation="vertical" />
      after
    </MwRow>
  ),
}
