import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { TooltipRoot, TooltipTrigger } from '#kit/overlays/tooltip/tooltip-parts.tsx'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { KeyboardKey } from '../type/keyboard-key.tsx'
import { Text } from '../type/text.tsx'
import { MwPopoverBody, MwPopoverContent, MwPopoverDescription, MwPopoverTitle } from './popover.tsx'
import { MwTooltipContent } from './tooltip.tsx'

const content = (
  <>
    <MwPopoverTitle>Slow mode</MwPopoverTitle>
    <MwPopoverDescription>Members wait between two messages.</MwPopoverDescription>
    <MwPopoverBody>
      <Button variant="outline">30 seconds</Button>
    </MwPopoverBody>
  </>
)

export const examples = {
  'a popover': (
    <div style={{ height: 220 }}>
      <PopoverRoot defaultOpen>
        <PopoverTrigger render={<Button variant="outline" />}>Slow mode</PopoverTrigger>
        <MwPopoverContent align="start">{content}</MwPopoverContent>
      </PopoverRoot>
    </div>
  ),
  'one without an inset': (
    <div style={{ height: 120 }}>
      <PopoverRoot defaultOpen>
        <PopoverTrigger render={<Button variant="outline" />}>Profile</PopoverTrigger>
        <MwPopoverContent flush align="start" aria-label="Mara’s profile">
          <Text>Content that draws its own</Text>
        </MwPopoverContent>
      </PopoverRoot>
    </div>
  ),
  'a tooltip': (
    <div style={{ height: 80, paddingInlineStart: 40 }}>
      <TooltipRoot defaultOpen>
        <TooltipTrigger render={<Button size="icon" variant="destructive" aria-label="Leave call" />}>
          <MwIcon name="hangUp" />
        </TooltipTrigger>
        <MwTooltipContent side="bottom">
          Leave call <KeyboardKey variant="plain">⌘L</KeyboardKey>
        </MwTooltipContent>
      </TooltipRoot>
    </div>
  ),
}
