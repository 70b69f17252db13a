import { Component, type ReactNode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { MenuItemIndicator, MenuRadioItem } from './choice-parts.tsx'
import { MenuContent } from './menu-content.tsx'
import { MenuGroupLabel } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'

class ShownError extends Component<{ readonly children: ReactNode }, { readonly message?: string }> {
  static getDerivedStateFromError = ({ message }: Error) => ({ message })
  override state: { readonly message?: string } = {}
  override render = () => this.state.message ?? this.props.children
}

// React reports what the page catches.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => void vi.restoreAllMocks())

test.each([
  { part: <MenuGroupLabel />, message: '<MenuGroupLabel> must be used inside <MenuGroup> or <MenuRadioGroup>.' },
  { part: <MenuRadioItem value="a" />, message: '<MenuRadioItem> must be used inside <MenuRadioGroup>.' },
  { part: <MenuItemIndicator />, message: '<MenuItemIndicator> must be used inside a checkbox or radio item.' },
])('a part in the wrong place says where it belongs: $message', ({ part, message }) => {
  const { host } = render(
    <MenuRoot defaultOpen>
      <MenuContent>
        <ShownError>{part}</ShownError>
      </MenuContent>
    </MenuRoot>,
  )
  expect(host.textContent).toBe(message)
})
