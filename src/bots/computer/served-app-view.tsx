import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { isForeign } from '#src/conversation/bot-reply/app-preview-card.tsx'
import { webLink } from '#src/lib/outside-link.ts'

/** An app that a bot serves. Its title may be empty. */
export type Preview = { readonly url: string; readonly title: string }

type ServedAppViewProps = { readonly previews: readonly Preview[] }

/** The app of a bot, to be used right here. */
export function ServedAppView({ previews }: ServedAppViewProps) {
  const [chosen, setChosen] = useState<string>()
  const app = previews.find(({ url }) => url === chosen) ?? previews.at(-1)
  if (!app) {
    return <EmptyState icon="app" title="No app yet" description="When it serves an app, you can use it here." />
  }
  const { url } = app
  const title = app.title || 'App'
  const link = webLink(url)
  return (
    <>
      <MwRow gap={3} wrap={false} padding={2}>
        {previews.length > 1 ? (
          <OptionSelect
            label="App"
            {...stylex.props(styles.select)}
            options={previews.map(preview => ({ value: preview.url, label: preview.title || preview.url }))}
            value={url}
            onChoose={setChosen}
          />
        ) : (
          <Text variant="itemTitle">{title}</Text>
        )}
        <Meta {...stylex.props(styles.address)}>{url}</Meta>
        {link && (
          <SmallButton render={<a href={link} target="_blank" rel="noreferrer" />}>
            <MwIcon name="external" size="small" />
            Open in browser
          </SmallButton>
        )}
      </MwRow>
      {isForeign(url) && (
        <iframe
          key={url}
          src={url}
          title={title}
          sandbox="allow-scripts allow-forms allow-same-origin"
          {...stylex.props(styles.frame)}
        />
      )}
    </>
  )
}

const styles = stylex.create({
  select: { flexShrink: 0, maxWidth: '14rem', width: 'auto' },
  address: { flexGrow: 1, minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  frame: { borderStyle: 'none', flexGrow: 1, marginBlockStart: spaceTokens.size1, minHeight: 0, width: '100%' },
})
