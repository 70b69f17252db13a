import { MwStack } from '../layout/stacks.tsx'
import { Text } from '../type/text.tsx'
import { mwMarkdownComponents } from './markdown-elements.tsx'

const { h1: H1, h2: H2, h3: H3, p: P, ul: Ul, ol: Ol, li: Li, code: Code, pre: Pre } = mwMarkdownComponents
const { blockquote: Quote, a: A, hr: Hr, table: Table, th: Th, td: Td, img: Img } = mwMarkdownComponents

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="320" height="80"><rect width="320" height="80" fill="#8ab"/></svg>',
)}`

export const examples = {
  article: (
    <Text as="article">
      <MwStack gap={2}>
        <H1>Release notes</H1>
        <P>
          Messages are sent again when the <A href="#connection">connection</A> comes back. Set <Code>attempts</Code> to
          change how often.
        </P>
        <H2>What is new</H2>
        <Ul>
          <Li>Drafts are kept on this computer</Li>
          <Li>
            Two steps remain:
            <Ol>
              <Li>Read the report</Li>
              <Li>Approve it</Li>
            </Ol>
          </Li>
        </Ul>
        <Quote>Nothing is lost when you close the window.</Quote>
        <H3>Try it</H3>
        <Pre>
          <Code>npm run build</Code>
        </Pre>
        <Hr />
        <Table>
          <thead>
            <tr>
              <Th>Region</Th>
              <Th align="right">Delay</Th>
            </tr>
          </thead>
          <tbody>
            <tr>
              <Td>Europe</Td>
              <Td align="right">24 ms</Td>
            </tr>
          </tbody>
        </Table>
        <Img src={PICTURE} alt="" />
      </MwStack>
    </Text>
  ),
}
