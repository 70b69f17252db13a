import { CodeBlock, MwCodeBlockPre } from '#design/code/code-block.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Text } from '#design/type/text.tsx'
import { oneOf } from '../bindings.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { cardPart } from './card-part.tsx'
import { BADGE_VARIANTS } from './tones.ts'

const GAPS = new Map<unknown, 'pair' | 4>([
  ['tight', 'pair'],
  ['loose', 4],
])
const CALLOUTS = ['default', 'information', 'success', 'warning', 'destructive'] as const

export const layoutParts = (surface: SurfaceContext) => {
  const { list, string } = surface
  return {
    Stack: ({ children, gap }, base) => <MwStack gap={GAPS.get(gap)}>{list(children, base)}</MwStack>,
    Row: ({ children, justify }, base) => (
      <MwRow justify={oneOf(justify, ['between', 'end'])}>{list(children, base)}</MwRow>
    ),
    Card: cardPart(surface),
    Heading: ({ text, level }, base) => (
      <MwHeading level={level === 'h3' ? 'h3' : 'h2'}>{string(text, base)}</MwHeading>
    ),
    Text: ({ text, variant, muted }, base) => (
      <Text as="p" variant={oneOf(variant, ['metadata', 'caption'], 'body')} muted={muted === true}>
        {string(text, base)}
      </Text>
    ),
    Badge: ({ label, variant }, base) => (
      <Badge variant={oneOf(variant, BADGE_VARIANTS, 'secondary')}>{string(label, base)}</Badge>
    ),
    Callout: ({ title, description, variant }, base) => (
      <Callout variant={oneOf(variant, CALLOUTS, 'default')}>
        <MwCalloutTitle>{string(title, base)}</MwCalloutTitle>
        {description !== undefined && <MwCalloutDescription>{string(description, base)}</MwCalloutDescription>}
      </Callout>
    ),
    Separator: () => <Separator />,
    Code: ({ text }, base) => (
      <CodeBlock>
        <MwCodeBlockPre>
          <code>{string(text, base)}</code>
        </MwCodeBlockPre>
      </CodeBlock>
    ),
  } satisfies Record<string, PartRenderer>
}
