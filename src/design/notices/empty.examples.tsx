import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { Empty, MwEmptyActions, MwEmptyDescription, MwEmptyHeader, MwEmptyMedia, MwEmptyTitle } from './empty.tsx'

const content = (variant: 'icon' | 'mark') => (
  <>
    <MwEmptyHeader>
      <MwEmptyMedia variant={variant}>
        <MwIcon name={variant === 'icon' ? 'inbox' : 'check'} size="large" />
      </MwEmptyMedia>
      <MwEmptyTitle>Nothing waits for you</MwEmptyTitle>
      <MwEmptyDescription>What others ask of you will appear here.</MwEmptyDescription>
    </MwEmptyHeader>
    <MwEmptyActions>
      <Button variant="outline">Look at older ones</Button>
    </MwEmptyActions>
  </>
)

export const examples = {
  'with an icon': <Empty size="small">{content('icon')}</Empty>,
  'with a mark': <Empty size="medium">{content('mark')}</Empty>,
}
