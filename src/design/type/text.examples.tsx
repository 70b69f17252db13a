import { LineSlot } from '../layout/line-slot.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { MwRow, MwStack } from '../layout/stacks.tsx'
import { MwHeading } from './heading.tsx'
import { KeyboardKey } from './keyboard-key.tsx'
import { Label } from './label.tsx'
import { Text } from './text.tsx'
import { Time } from './time.tsx'
import { typography, type TypographyVariant } from './typography.ts'

export const examples = {
  'text styles': (
    <MwStack>
      {Object.keys(typography).map(variant => (
        <Text key={variant} variant={variant as TypographyVariant}>
          {variant}: The quick brown fox
        </Text>
      ))}
    </MwStack>
  ),
  heading: <MwHeading>Members</MwHeading>,
  keys: (
    <MwRow>
      <KeyboardKey>⌘K</KeyboardKey>
      <KeyboardKey>↵</KeyboardKey>
      <KeyboardKey variant="plain">has:file</KeyboardKey>
      <KeyboardKey variant="value">Ctrl+Shift+M</KeyboardKey>
    </MwRow>
  ),
  time: <Time full="Monday, 3 May, 12:30">12:30</Time>,
  label: (
    <MwRow>
      <Label htmlFor="example-name">Name</Label>
      <input id="example-name" />
    </MwRow>
  ),
  'an icon beside the first of two lines': (
    <MwRow align="start" wrap={false}>
      <LineSlot>
        <MwIcon name="check" />
      </LineSlot>
      <span>
        First line
        <br />
        second line
      </span>
    </MwRow>
  ),
}
