import type { ComponentProps } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { MwStack } from '../layout/stacks.tsx'
import { MwHeading } from '../type/heading.tsx'
import { InputGroup, MwInputGroupAddon, MwInputGroupButton, MwInputGroupInput } from './input-group.tsx'
import { Input } from './input.tsx'
import { Textarea } from './textarea.tsx'

const preview = (state: string) => ({ 'aria-label': state, 'data-preview': state })

const search = (props: ComponentProps<typeof InputGroup>) => (
  <InputGroup {...props}>
    <MwInputGroupAddon>
      <MwIcon name="search" />
    </MwInputGroupAddon>
    <MwInputGroupInput type="search" aria-label="Search" defaultValue="release" />
    <MwInputGroupAddon align="inline-end">
      <MwInputGroupButton size="icon-extra-small" aria-label="Clear">
        <MwIcon name="close" />
      </MwInputGroupButton>
    </MwInputGroupAddon>
  </InputGroup>
)

export const examples = {
  'one line': (
    <MwStack>
      <Input aria-label="Name" placeholder="Your name" />
      <Input {...preview('hover')} defaultValue="Hovered" />
      <Input {...preview('focus')} defaultValue="Reached by key" />
      <Input aria-label="Invalid" aria-invalid defaultValue="Invalid" />
      <Input aria-label="Disabled" disabled defaultValue="Disabled" />
      <Input aria-label="Command" variant="code" defaultValue="npm test" />
      <Input aria-label="Picture" type="file" />
    </MwStack>
  ),
  'as part of a heading': (
    <MwHeading>
      <Input aria-label="Title" variant="plain" defaultValue="Release notes" />
    </MwHeading>
  ),
  'with an icon and a button': (
    <MwStack>
      {search({ size: 'small' })}
      {search({})}
      {search({ size: 'large' })}
      {search({ variant: 'quiet' })}
    </MwStack>
  ),
  'with a unit': (
    <InputGroup>
      <MwInputGroupInput aria-label="Limit" defaultValue="20" />
      <MwInputGroupAddon align="inline-end">dollars a month</MwInputGroupAddon>
    </InputGroup>
  ),
  'several lines': (
    <MwStack>
      <Textarea aria-label="About you" placeholder="About you" />
      <Textarea aria-label="Answer" rows={1} defaultValue="One line at first" />
      <Textarea aria-label="Code" variant="code" defaultValue={'{\n  "a": 1\n}'} />
      <Textarea aria-label="Message" variant="composer" rows={1} placeholder="Message Mara" />
    </MwStack>
  ),
}
