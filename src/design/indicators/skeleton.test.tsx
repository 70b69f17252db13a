import '#design/sheets.css'
import type { ComponentProps } from 'react'
import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { Skeleton } from './skeleton.tsx'

test.each<[props: ComponentProps<typeof Skeleton>, width: number, height: number, corner: string]>([
  [{}, 400, 12, '4px'],
  [{ variant: 'card', size: 'small' }, 400, 64, '12px'],
  [{ variant: 'card', size: 'large' }, 400, 96, '12px'],
  [{ variant: 'avatar' }, 40, 40, '9999px'],
  [{ variant: 'avatar', size: 'small' }, 24, 24, '9999px'],
  [{ length: 'short', shape: 'circle' }, 80, 12, '9999px'],
])('%o is %i by %i pixels, with corners of %s', (props, ...expected) => {
  const { host } = render(
    <div style={{ width: 400 }}>
      <Skeleton {...props} />
    </div>,
  )
  const skeleton = host.querySelector('span') ?? host
  const { width, height } = skeleton.getBoundingClientRect()
  expect([width, height, getComputedStyle(skeleton).borderRadius]).toEqual(expected)
})
