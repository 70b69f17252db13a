import { CommandGroup } from '#kit/collections/command/command-parts.tsx'
import { DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import {
  Command,
  MwCommandDialog,
  MwCommandEmpty,
  MwCommandGroupLabel,
  MwCommandInput,
  MwCommandList,
  MwCommandOption,
  MwCommandSeparator,
} from './command.tsx'

const CHANNELS = ['general', 'design', 'engineering', 'random', 'support']
const PEOPLE = ['Mara', 'Ben', 'Ines', 'Oskar', 'Yuki', 'Lena', 'Tom', 'Priya', 'Noah']

const content = (
  <>
    <MwCommandInput placeholder="Where would you like to go?" aria-label="Search" />
    <MwCommandEmpty>Nothing found</MwCommandEmpty>
    <MwCommandList>
      <CommandGroup>
        <MwCommandGroupLabel>Channels</MwCommandGroupLabel>
        {CHANNELS.map(name => (
          <MwCommandOption key={name} value={name}>
            <MwIcon name="hash" /> {name}
          </MwCommandOption>
        ))}
      </CommandGroup>
      <MwCommandSeparator />
      <CommandGroup>
        <MwCommandGroupLabel>People</MwCommandGroupLabel>
        {PEOPLE.map(name => (
          <MwCommandOption key={name} value={name}>
            <MwIcon name="person" /> {name}
          </MwCommandOption>
        ))}
      </CommandGroup>
    </MwCommandList>
  </>
)

export const examples = {
  'on its own': <Command>{content}</Command>,
  'nothing found': <Command defaultQuery="zzz">{content}</Command>,
  'in a dialog': (
    <DialogRoot>
      <DialogTrigger render={<Button variant="outline" />}>Go to</DialogTrigger>
      <MwCommandDialog aria-label="Quick switcher">
        <Command>{content}</Command>
      </MwCommandDialog>
    </DialogRoot>
  ),
}

export const coveringExamples = {
  dialog: (
    <DialogRoot defaultOpen>
      <MwCommandDialog aria-label="Quick switcher">
        <Command>{content}</Command>
      </MwCommandDialog>
    </DialogRoot>
  ),
}
