import { useLayoutEffect } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { AnyFactory } from '#kit/core/declaring/define-component.ts'
import { useHandle } from '#kit/core/parts/part-scope.ts'
import { render } from '#src/lib/testing/render.tsx'
import { DialogBackdrop, DialogContent, DialogRoot, DialogTrigger } from '../dialog/dialog-parts.tsx'
import { dialog } from '../dialog/dialog.ts'
import { PopoverContent, PopoverRoot, PopoverTrigger } from '../popover/popover-parts.tsx'
import { popover } from '../popover/popover.ts'
import { TooltipContent, TooltipRoot, TooltipTrigger } from '../tooltip/tooltip-parts.tsx'
import { tooltip } from '../tooltip/tooltip.ts'

test('popups sleep until somebody wants them', async () => {
  const asleep: { [name: string]: () => boolean } = {}
  const Watch = ({ factory }: { readonly factory: AnyFactory }) => {
    const owner = useHandle(factory)?.instance.owner
    useLayoutEffect(() => {
      asleep[factory.name] = () => owner?.sleep !== undefined
    })
    return null
  }
  render(
    <>
      <DialogRoot>
        <Watch factory={dialog} />
        <DialogTrigger>Dialog</DialogTrigger>
        <DialogBackdrop />
        <DialogContent keepMounted>
          <DialogRoot>
            <DialogTrigger shortcut="ctrl+j">Inside</DialogTrigger>
            <DialogContent>Out of sight</DialogContent>
          </DialogRoot>
        </DialogContent>
      </DialogRoot>
      <PopoverRoot>
        <Watch factory={popover} />
        <PopoverTrigger shortcut="ctrl+k">Popover</PopoverTrigger>
        <PopoverContent>Text</PopoverContent>
      </PopoverRoot>
      <TooltipRoot>
        <Watch factory={tooltip} />
        <TooltipTrigger>Tooltip</TooltipTrigger>
        <TooltipContent>Text</TooltipContent>
      </TooltipRoot>
    </>,
  )
  await userEvent.keyboard('{Tab}{Tab}')
  await expect.element(page.getByRole('button', { name: 'Popover' })).toHaveFocus()
  const names = () => Object.keys(asleep).filter(name => asleep[name]?.())
  expect(names()).toEqual(['dialog', 'popover', 'tooltip'])
  await userEvent.keyboard('{Tab}')
  expect(names()).toEqual(['dialog', 'popover'])
  await userEvent.keyboard('{Control>}jk{/Control}')
  expect(names()).toEqual(['dialog'])
  expect(page.getByText('Out of sight').query()).toBeNull()
})
