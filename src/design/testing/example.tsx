import type { ComponentType, ReactNode } from 'react'

export const Example = ({ of: Content }: { readonly of: ReactNode | ComponentType }) =>
  typeof Content === 'function' ? <Content /> : Content
