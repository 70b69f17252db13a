import { Button } from '../button/button.tsx'
import { MwStack } from '../layout/stacks.tsx'
import { Banner, MwBannerActions, MwBannerText } from './banner.tsx'

const VARIANTS = ['default', 'success', 'warning', 'destructive', 'information'] as const

export const examples = {
  variants: (
    <MwStack gap={3}>
      {VARIANTS.map(variant => (
        <Banner key={variant} variant={variant}>
          <MwBannerText>You’re offline. What you write is sent once you’re back.</MwBannerText>
          <MwBannerActions>
            <Button size="small" variant="outline">
              Try again
            </Button>
          </MwBannerActions>
        </Banner>
      ))}
    </MwStack>
  ),
}
