import type { ReactNode } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'

/** A labelled fact beside a trail's story. */
export const Detail = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <MwStack gap={1}>
    <Text variant="caption" muted>
      {label}
    </Text>
    {children}
  </MwStack>
)
