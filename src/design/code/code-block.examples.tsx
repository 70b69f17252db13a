import {
  CodeBlock,
  MwCodeBlockActions,
  MwCodeBlockCopyButton,
  MwCodeBlockHeader,
  MwCodeBlockPre,
  MwCodeBlockTitle,
} from './code-block.tsx'

const CODE = `export async function retry(send: () => Promise<Response>, attempts = 3): Promise<Response> {
  for (let attempt = 1; ; attempt++) {
    const response = await send()
    if (response.ok || attempt === attempts) return response
  }
}`

const withHeader = (code: string) => (
  <CodeBlock>
    <MwCodeBlockHeader>
      <MwCodeBlockTitle>typescript</MwCodeBlockTitle>
      <MwCodeBlockActions>
        <MwCodeBlockCopyButton aria-label="Copy retry.ts" />
      </MwCodeBlockActions>
    </MwCodeBlockHeader>
    <MwCodeBlockPre>
      <code>
        <span className="mw-code-keyword">export async function</span> <span className="mw-code-function">retry</span>
        {code.slice('export async function retry'.length)}
      </code>
    </MwCodeBlockPre>
  </CodeBlock>
)

export const examples = {
  'with a header': withHeader(CODE),
  'lines that are too long': <div style={{ maxWidth: 360 }}>{withHeader(CODE)}</div>,
  'without a header': (
    <CodeBlock>
      <MwCodeBlockPre>npm run build</MwCodeBlockPre>
    </CodeBlock>
  ),
  bare: (
    <div style={{ display: 'flex', flexDirection: 'column', height: 120 }}>
      <CodeBlock variant="bare">
        <MwCodeBlockPre>{CODE}</MwCodeBlockPre>
      </CodeBlock>
    </div>
  ),
}
