import { Button } from '../button/button.tsx'
import { MwStack } from '../layout/stacks.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from './callout.tsx'

const VARIANTS = ['default', 'success', 'warning', 'destructive', 'information'] as const

const withActions = (
  <Callout variant="warning">
    <MwCalloutTitle>Nearly out of credit</MwCalloutTitle>
    <MwCalloutDescription>Answers stop in about an hour, unless somebody adds more.</MwCalloutDescription>
    <MwCalloutActions>
      <Button size="small">Add credit</Button>
      <Button size="small" variant="link">
        Later
      </Button>
    </MwCalloutActions>
  </Callout>
)

export const examples = {
  variants: (
    <MwStack gap={3}>
      {VARIANTS.map(variant => (
        <Callout key={variant} variant={variant}>
          <MwCalloutTitle>The {variant} callout</MwCalloutTitle>
          <MwCalloutDescription>It tells how things stand.</MwCalloutDescription>
        </Callout>
      ))}
    </MwStack>
  ),
  'a single line': (
    <Callout variant="destructive" role="alert">
      <MwCalloutDescription>The server didn’t answer.</MwCalloutDescription>
    </Callout>
  ),
  'with actions': withActions,
  'where it is narrow': <div style={{ width: 360 }}>{withActions}</div>,
}
