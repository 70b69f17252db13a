import type { ComponentProps } from 'react'
import { Button } from '../button/button.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger, Select } from '../choices/select.tsx'
import { MwSwitchThumb, Switch } from '../choices/switch.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { MwStack } from '../layout/stacks.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  MwSettingRowMedia,
  SettingRow,
} from './setting-row.tsx'

const sound = (props: ComponentProps<typeof SettingRow> = {}) => (
  <SettingRow {...props}>
    <MwSettingRowMedia>
      <MwIcon name="bell" />
    </MwSettingRowMedia>
    <MwSettingRowLabel>Sound</MwSettingRowLabel>
    <MwSettingRowDescription>For mentions and direct messages</MwSettingRowDescription>
    <MwSettingRowControl>
      <Switch defaultChecked>
        <MwSwitchThumb />
      </Switch>
    </MwSettingRowControl>
  </SettingRow>
)

const rows = (
  <MwStack gap={4}>
    {sound()}
    <SettingRow>
      <MwSettingRowLabel>Language</MwSettingRowLabel>
      <MwSettingRowDescription>Of menus and messages</MwSettingRowDescription>
      <MwSettingRowControl>
        <Select defaultValue="en">
          <MwSelectTrigger />
          <MwSelectContent>
            <MwSelectItem value="en">English</MwSelectItem>
            <MwSelectItem value="de">Deutsch</MwSelectItem>
          </MwSelectContent>
        </Select>
      </MwSettingRowControl>
    </SettingRow>
    <SettingRow>
      <MwSettingRowLabel>Sessions</MwSettingRowLabel>
      <MwSettingRowControl>
        <Button variant="ghost">Sign out everywhere</Button>
      </MwSettingRowControl>
    </SettingRow>
    <SettingRow>
      <MwSettingRowLabel>Version</MwSettingRowLabel>
      <MwSettingRowControl plain short>
        0.1.0
      </MwSettingRowControl>
    </SettingRow>
  </MwStack>
)

export const examples = {
  wide: <div style={{ width: '45rem' }}>{rows}</div>,
  narrow: <div style={{ width: '25rem' }}>{rows}</div>,
  disabled: sound({ disabled: true }),
}
