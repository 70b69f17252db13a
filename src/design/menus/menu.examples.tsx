import { MenuRadioGroup } from '#kit/menus/menu/choice-parts.tsx'
import { MenuGroup, MenuSubmenuRoot, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import {
  MwMenuCheckboxItem,
  MwMenuContent,
  MwMenuItem,
  MwMenuRadioOption,
  MwMenuSectionLabel,
  MwMenuSeparator,
  MwMenuSubmenuContent,
  MwMenuSubmenuTrigger,
} from './menu.tsx'

const menu = (
  <MwMenuContent align="start">
    <MwMenuItem shortcut="Mod+R">
      <MwIcon name="edit" /> Rename
    </MwMenuItem>
    <MwMenuItem disabled>
      <MwIcon name="archive" /> Archive
    </MwMenuItem>
    <MenuSubmenuRoot>
      <MwMenuSubmenuTrigger>
        <MwIcon name="folder" /> Move to
      </MwMenuSubmenuTrigger>
      <MwMenuSubmenuContent>
        <MwMenuItem>Design</MwMenuItem>
        <MwMenuItem>Engineering</MwMenuItem>
      </MwMenuSubmenuContent>
    </MenuSubmenuRoot>
    <MwMenuSeparator />
    <MenuGroup>
      <MwMenuSectionLabel>Show</MwMenuSectionLabel>
      <MwMenuCheckboxItem value="done" defaultChecked>
        Finished tasks
      </MwMenuCheckboxItem>
      <MwMenuCheckboxItem value="mine">Only mine</MwMenuCheckboxItem>
    </MenuGroup>
    <MwMenuSeparator />
    <MenuRadioGroup defaultValue="fast">
      <MwMenuSectionLabel>Effort</MwMenuSectionLabel>
      <MwMenuRadioOption value="fast" align="start">
        Answers soon, though it may miss what only a longer look would find
      </MwMenuRadioOption>
      <MwMenuRadioOption value="thorough">Thorough</MwMenuRadioOption>
    </MenuRadioGroup>
    <MwMenuSeparator />
    <MwMenuItem destructive>
      <MwIcon name="close" /> Delete
    </MwMenuItem>
  </MwMenuContent>
)

export const examples = {
  menu: (
    <MenuRoot>
      <MenuTrigger render={<Button variant="outline" />}>Task</MenuTrigger>
      {menu}
    </MenuRoot>
  ),
}

export const coveringExamples = {
  open: (
    <MenuRoot defaultOpen>
      <MenuTrigger render={<Button variant="outline" />}>Task</MenuTrigger>
      {menu}
    </MenuRoot>
  ),
}
