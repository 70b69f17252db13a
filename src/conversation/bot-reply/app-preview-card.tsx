import * as stylex from '@stylexjs/stylex'
import { SmallButton } from '#design/button/button.tsx'
import { Card, MwCardBody, MwCardFooter, MwCardHeader } from '#design/card/card.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { backendAddress } from '#src/backend/backend-address.ts'
import { webLink } from '#src/lib/outside-link.ts'

type AppPreviewCardProps = {
  readonly title: string
  readonly url: string
  readonly state: 'live' | 'gone'
  /** There is room to show the app here. */
  readonly iframe?: boolean
}

/** An app that a bot runs. */
export function AppPreviewCard({ title, url, state, iframe = true }: AppPreviewCardProps) {
  if (state === 'gone') {
    return (
      <Card flat variant="placeholder" padding="small" {...stylex.props(styles.card)}>
        <MwRow gap={3} wrap={false}>
          <MwIcon name="app" />
          <MwStack gap={0}>
            <Text variant="itemTitle" title={title} {...stylex.props(styles.oneLine)}>
              {title}
            </Text>
            <Meta>No longer available</Meta>
          </MwStack>
        </MwRow>
      </Card>
    )
  }
  const link = webLink(url)
  return (
    <Card flat padding="small" {...stylex.props(styles.card)}>
      <MwCardHeader>
        <MwRow wrap={false}>
          <span aria-hidden="true" {...stylex.props(styles.dot)} />
          <Text variant="itemTitle" title={title} {...stylex.props(styles.oneLine)}>
            {title}
          </Text>
          <Meta {...stylex.props(styles.oneLine, styles.address)}>{url}</Meta>
          <Meta>Live</Meta>
        </MwRow>
      </MwCardHeader>
      {iframe && isForeign(url) && (
        <MwCardBody>
          <iframe
            title={title}
            src={url}
            sandbox="allow-scripts allow-forms allow-same-origin"
            {...stylex.props(styles.frame, entrances.fade)}
          />
        </MwCardBody>
      )}
      {link && (
        <MwCardFooter>
          <SmallButton render={<a href={link} target="_blank" rel="noreferrer" aria-label="Open" />}>
            <MwIcon name="external" size="small" />
            Open
          </SmallButton>
        </MwCardFooter>
      )}
    </Card>
  )
}

/** A frame of our own origin or the backend's could leave its sandbox and act as this person. */
export function isForeign(url: string): boolean {
  const app = URL.parse(url)
  const own = [location.origin, URL.parse(backendAddress(''), location.href)?.origin]
  return app?.protocol === 'https:' && !own.includes(app.origin)
}

const styles = stylex.create({
  card: { maxWidth: `min(100%, ${dimensionTokens.widthReadingContent})`, width: '100%' },
  oneLine: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  address: { flexBasis: 0, flexGrow: 1 },
  dot: {
    backgroundColor: colorTokens.backgroundPresenceVivid,
    borderRadius: cornerTokens.cornerFull,
    flexShrink: 0,
    height: spaceTokens.size2,
    width: spaceTokens.size2,
  },
  frame: {
    backgroundColor: 'white',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    display: 'block',
    height: dimensionTokens.heightMediaMaximum,
    width: '100%',
  },
})
