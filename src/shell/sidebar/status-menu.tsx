import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import {
  MwMenuContent,
  MwMenuItem,
  MwMenuRadioOption,
  MwMenuSectionLabel,
  MwMenuSeparator,
} from '#design/menus/menu.tsx'
import { dimensionTokens, iconSizeTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { MenuRadioGroup } from '#kit/menus/menu/choice-parts.tsx'
import { MenuGroup } from '#kit/menus/menu/menu-parts.tsx'
import type { Account } from '#modules/account/data.ts'
import { presenceLabels } from '#src/people/avatars/presence.ts'
import { StatusDot } from './status-dot.tsx'

type Status = Account['status']

export const statusChoices: readonly { readonly status: Status; readonly hint?: string }[] = [
  { status: 'online' },
  { status: 'idle' },
  { status: 'dnd', hint: "You won't get notifications." },
  { status: 'invisible', hint: "You'll show as offline." },
]

type StatusMenuProps = {
  readonly status: Status
  /** What the person wrote about themselves. */
  readonly custom?: string
  readonly onStatus: (status: Status) => void
  readonly onCustomStatus: () => void
  readonly onEditProfile: () => void
}

/** The content of the menu under the person's own name. */
export const StatusMenu = ({ status, custom, onStatus, onCustomStatus, onEditProfile }: StatusMenuProps) => (
  <MwMenuContent side="top" align="start" {...stylex.props(styles.menu)}>
    {custom && (
      <MenuGroup>
        <MwMenuSectionLabel {...stylex.props(styles.line)}>{custom}</MwMenuSectionLabel>
      </MenuGroup>
    )}
    <MenuRadioGroup
      aria-label="Status"
      value={status}
      onValueChange={value => {
        const chosen = statusChoices.find(choice => choice.status === value)
        if (chosen) onStatus(chosen.status)
      }}
    >
      {statusChoices.map(choice => (
        <MwMenuRadioOption key={choice.status} value={choice.status} closeOnSelect align="start">
          <span data-slot="picture" {...stylex.props(styles.dot)}>
            <StatusDot status={choice.status} />
          </span>
          <span>
            {presenceLabels[choice.status]}
            {choice.hint && (
              <Meta as="span" className={hint}>
                {choice.hint}
              </Meta>
            )}
          </span>
        </MwMenuRadioOption>
      ))}
    </MenuRadioGroup>
    <MwMenuSeparator />
    <MwMenuItem onSelect={onCustomStatus}>
      <MwIcon name="emoji" />
      Set custom status
    </MwMenuItem>
    <MwMenuItem onSelect={onEditProfile}>
      <MwIcon name="edit" />
      Edit profile
    </MwMenuItem>
  </MwMenuContent>
)

const styles = stylex.create({
  menu: { width: dimensionTokens.widthPopover },
  line: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  // As wide as the icons below, and level with the first line.
  dot: {
    alignItems: 'center',
    alignSelf: 'start',
    display: 'flex',
    flexShrink: 0,
    height: '1lh',
    justifyContent: 'center',
    width: iconSizeTokens.sizeWidthMedium,
  },
  hint: { display: 'block' },
})
const { className: hint } = stylex.props(styles.hint)
