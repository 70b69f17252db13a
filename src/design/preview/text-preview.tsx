import * as stylex from '@stylexjs/stylex'
import { useEffect, useState } from 'react'
import { fetchPreviewText } from '#src/lib/fetch-preview.ts'
import { codeLanguageOf, mayBeWebPage } from '#src/lib/file-kinds.ts'
import {
  CodeBlock,
  MwCodeBlockActions,
  MwCodeBlockCopyButton,
  MwCodeBlockHeader,
  MwCodeBlockPre,
  MwCodeBlockTitle,
} from '../code/code-block.tsx'
import { Field, MwFieldError } from '../fields/field.tsx'
import { Spinner } from '../indicators/spinner.tsx'
import { MwStack } from '../layout/stacks.tsx'
import { Shield } from '../states/shield.tsx'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from '../tabs/tabs.tsx'
import { spaceTokens } from '../tokens/tokens.stylex.ts'
import { Meta, Note } from '../type/text.tsx'
import { ColoredFile } from './colored-file.tsx'
import { MarkdownArticle } from './markdown-article.tsx'

type TextPreviewProps = {
  readonly kind: 'markdown' | 'code' | 'text'
  readonly url: string
  readonly name: string
  readonly contentType: string
}

/** Shows a text file, which it loads itself. */
export const TextPreview = (props: TextPreviewProps) => <LoadedText key={props.url} {...props} />
export default TextPreview

type Loading =
  | { readonly state: 'loading' }
  | { readonly state: 'ready'; readonly text: string; readonly truncated: boolean }
  | { readonly state: 'failed'; readonly message: string }

function LoadedText({ url, ...file }: TextPreviewProps) {
  const [loading, setLoading] = useState<Loading>({ state: 'loading' })
  const mayBePage = mayBeWebPage(file.name, file.contentType)
  useEffect(() => {
    const controller = new AbortController()
    const { signal } = controller
    const settle = (next: Loading) => {
      if (!signal.aborted) setLoading(next)
    }
    fetchPreviewText(url, signal, mayBePage).then(
      loaded => settle({ state: 'ready', ...loaded }),
      (error: unknown) => settle({ state: 'failed', message: messageOf(error) || 'Couldn’t preview this file.' }),
    )
    return () => controller.abort()
  }, [url, mayBePage])

  if (loading.state === 'loading')
    return (
      <MwStack align="center" role="status">
        <Spinner aria-hidden="true" />
        <Note>Loading file…</Note>
      </MwStack>
    )
  if (loading.state === 'failed')
    return (
      <Field>
        <MwFieldError match role="alert">
          {loading.message}
        </MwFieldError>
      </Field>
    )
  return (
    <div {...stylex.props(styles.file)}>
      {loading.truncated && (
        <Meta as="p" role="status">
          Showing the first 2 MB of this file. Download it to read the rest.
        </Meta>
      )}
      <FileText {...file} text={loading.text} />
    </div>
  )
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : '')

type FileTextProps = Omit<TextPreviewProps, 'url'> & { readonly text: string }

function FileText({ kind, name, contentType, text }: FileTextProps) {
  const [view, setView] = useState('preview')
  if (kind !== 'markdown') {
    const language = kind === 'code' ? codeLanguageOf(name, contentType) : undefined
    return <CodeView text={text} language={language} title={language ?? 'Plain text'} />
  }
  const raw = <CodeView text={text} language="markdown" title="markdown" />
  return (
    <Tabs value={view} onValueChange={value => value && setView(value)}>
      <MwTabsList aria-label={`View ${name}`}>
        <MwTabsTab value="preview">Preview</MwTabsTab>
        <MwTabsTab value="raw">Raw</MwTabsTab>
      </MwTabsList>
      <MwTabsPanel value="preview">
        {/* A text can be nested so deeply that no parser gets through. */}
        <Shield fallback={raw}>
          <MarkdownArticle text={text} />
        </Shield>
      </MwTabsPanel>
      <MwTabsPanel value="raw">{raw}</MwTabsPanel>
    </Tabs>
  )
}

type CodeViewProps = { readonly text: string; readonly language?: string; readonly title: string }

const CodeView = ({ text, language, title }: CodeViewProps) => (
  <CodeBlock>
    <MwCodeBlockHeader>
      <MwCodeBlockTitle>{title}</MwCodeBlockTitle>
      <MwCodeBlockActions>
        <MwCodeBlockCopyButton aria-label={`Copy ${title}`} />
      </MwCodeBlockActions>
    </MwCodeBlockHeader>
    <MwCodeBlockPre>
      <code>
        <ColoredFile text={text} language={language} />
      </code>
    </MwCodeBlockPre>
  </CodeBlock>
)

const styles = stylex.create({
  file: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size3, minWidth: 0 },
})
