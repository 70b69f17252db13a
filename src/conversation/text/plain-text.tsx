import { Fragment, type ReactNode } from 'react'
import { mwMarkdownComponents } from '#design/code/markdown-elements.tsx'

/** What may be a mark anywhere in a text. */
const MARK = /[*_~`[|<\\@\t\r]|:\/\/|:\w+:|&[#\w]+;|www\.| {2}$/im
/** What may begin a list, a heading, a quote or code, or underline a title. */
const LINE_MARK = /^ *(?:[-+=#>]|\d+[.)]| {4})/m

/**
 * Draws a text that is nothing but words. Most are, and reading them as markdown would take ten times as long, which
 * shows when a conversation opens.
 */
export function drawPlainText(text: string): ReactNode {
  if (MARK.test(text) || LINE_MARK.test(text) || !text.trim()) return undefined
  const paragraphs = text.trim().split(/\n *\n[ \n]*/)
  return (
    <div data-message-box="">
      {paragraphs.map((paragraph, index) => (
        <mwMarkdownComponents.p key={index}>
          {paragraph.split(/ *\n */).map((line, number) => (
            <Fragment key={number}>
              {number > 0 && <br />}
              {number > 0 ? `\n${line}` : line}
            </Fragment>
          ))}
        </mwMarkdownComponents.p>
      ))}
    </div>
  )
}
