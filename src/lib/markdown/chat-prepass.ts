import type { Nodes } from 'mdast'
import { REST_OF_ADDRESS } from './address-end.ts'
import { type CodeLines, findCodeLines } from './code-lines.ts'
import { readMessage } from './read-markdown.ts'

/** Stands for `\|` until the text is parsed, so that an escaped pipe never takes part in a spoiler's mark. */
export const ESCAPED_PIPE = '\uE000'

/** For each of these marks there is a letter that no text has. It stands for the mark where that is only a character. */
const MARKS = '\\~*_`>'
const FIRST_LETTER = 0xfdd0
const hidden = (mark: string) => String.fromCharCode(FIRST_LETTER + MARKS.indexOf(mark))
/** Ends an address. A cell of a table takes its blank off. */
const END = ' \uFDDF'
/** Taken for a Chinese letter, beside which a mark needs no blank. */
const WIDE_LETTER = '\uFAFF'
export const showHidden = (text: string): string =>
  text
    .replace(/[\uFDD0-\uFDD5]/g, letter => MARKS.charAt(letter.charCodeAt(0) - FIRST_LETTER))
    .replace(/ ?\uFDDF/g, '')
    .replaceAll(WIDE_LETTER, '')

/** `C:\Users\ann` or `\\server\share`, also with blanks between two backslashes. */
const WINDOWS_PATH = /(?<![\w\\`])(?:[a-z]:|\\\\[\w.-]+)(?=\\[^\\])(?:(?: [^\s\\`|:]+)*\\[^\s\\`|]*)+/gi
/** `3~5 days, 7~8 at most` strikes nothing out, nor does the `~` that ends many sentences in Chinese and Korean. */
const PLAIN_TILDE = /(?<=[\p{L}\p{N}])~(?=[\p{L}\p{N}])|(?<=[\u0590-\u1dff\u2e80-\ud7ff])~(?!~)/gu
/** `30*40*50 cm` isn't 304050. */
const TIMES = /(?<=\d)\*(?=\d)/g
/** Faces. Two `^_^`, or one `(´・ω・`)` and some code, would be a pair of marks, `>_<` a quote, and `*.*` a point. */
const FACE =
  /(?<![\p{L}\p{N}*])\*[_.]\*|([\^;=@'"・<-])_+\1|>[._]+[<>]|(?<!\S)>:[()]|[(（] ?\*?[>;´^≧][^\s()（）\\]{1,7} ?[)）]/gu
/** Thai and others have no blanks either: `**สำคัญ:**อ่าน`. */
const BESIDE_MARK = /(?<=\*)(?=[\u0590-\u1dff])|(?<=[\u0590-\u1dff])(?=\*)/g
const START = String.raw`(?:https?://|www\.)`
/**
 * Where a link leads ends with its bracket, and other addresses may stand in it: `[a](https://www.a.example)`. What
 * follows `[^1]: ` is text.
 */
const LINK = String.raw`(?:(?:\[[^[\]]*)?\]\(|\[(?!\^)[^[\]]*\]: ?|<)${START}(?:\([^\s()]*\)|[^\s()>])*`
/** An address in it ends with it. */
const CODE = '`[^`\n]+`'
const LINK_OR_ADDRESS = new RegExp(String.raw`${CODE}|${LINK}|(${START}${REST_OF_ADDRESS})(\S)?`, 'gi')

const HAS_OWN_MARKS = /(?:^|\n)(?:>>> |-# \S| {0,3}>)|\\\|/
const QUOTES_REST = '>>> '
const SUBTEXT = /^-# \S/
const QUOTE = /^ {0,3}>/
/** Most messages have no such line, also in a list or a quote, and need no second reading. */
const MAY_DEFINE = /^[ \t>*+\-\d.)]*\[[^[\]]+\]:/m
const ADDRESS = /[/#:]|\.\w/

/** Rewrites what a markdown parser doesn't know: `>>> ` quotes all that follows, and `-# ` lines stand alone. */
export const chatMarkdownPrepass = (text: string): string => showDefinitions(rewriteMarks(hideMarks(text)))

const hideMarks = (text: string) =>
  text
    .replace(WINDOWS_PATH, path => path.replace(/\\/g, hidden))
    .replace(PLAIN_TILDE, hidden)
    .replace(TIMES, hidden)
    .replace(FACE, face => face.replace(/[*_`>]/g, hidden))
    .replace(LINK_OR_ADDRESS, (found, address, mark) => (mark ? `${address}${END}${mark}` : found))
    .replace(BESIDE_MARK, WIDE_LETTER)

function rewriteMarks(text: string): string {
  if (!HAS_OWN_MARKS.test(text)) return text
  const lines = text.split('\n')
  const code = findCodeLines(text)
  const quote = lines.findIndex((line, number) => line.startsWith(QUOTES_REST) && !code.inner.has(number))
  if (quote < 0) return rewriteLines(lines, code).join('\n')
  const quoted = lines.slice(quote)
  quoted[0] = quoted[0]?.slice(QUOTES_REST.length) ?? ''
  const tail = rewriteLines(quoted, findCodeLines(quoted.join('\n')), true)
  return [...rewriteLines(lines.slice(0, quote), code), ...tail.map(line => `> ${line}`)].join('\n')
}

function rewriteLines(lines: readonly string[], code: CodeLines, isQuoted = false): string[] {
  const written: string[] = []
  for (const [number, original] of lines.entries()) {
    if (code.all.has(number)) {
      written.push(original)
      continue
    }
    let line = original.replace(/(?<!\\)((?:\\\\)*)\\\|/g, `$1${ESCAPED_PIPE}`)
    // The whole rest is quoted already, so these are only characters.
    if (isQuoted && line.startsWith(QUOTES_REST)) line = `\\${line}`
    if (SUBTEXT.test(line)) written.push('', line, '')
    // Markdown would take an ordinary line after a quote into it.
    else if (QUOTE.test(written.at(-1) ?? '') && line.trim() && !QUOTE.test(line)) written.push('', line)
    else written.push(line)
  }
  return written
}

/**
 * Markdown hides the line that says where a link leads. Without such a link, or an address, it is a line like any other:
 * `[api]: done`. What `[//]: # (words)` hides is meant to be hidden.
 */
function showDefinitions(text: string): string {
  if (!MAY_DEFINE.test(text)) return text
  const used = new Set<string>(['//'])
  const starts: { readonly name: string; readonly at: number }[] = []
  const find = (node: Nodes) => {
    if (node.type === 'footnoteDefinition' || node.type === 'definition') {
      const leads = node.type === 'footnoteDefinition' || ADDRESS.test(node.url)
      starts.push({ name: leads ? node.identifier : '', at: node.position?.start.offset ?? 0 })
    } else if ('identifier' in node) used.add(node.identifier)
    if ('children' in node) node.children.forEach(find)
  }
  find(readMessage(text))
  const isText = (start?: (typeof starts)[number]) => start !== undefined && !used.has(start.name)
  return starts.reduceRight((shown, start, index) => {
    // Right below a line of text the next one would be text, too.
    const mark = isText(start) ? '\\' : isText(starts[index - 1]) ? '\n' : ''
    return `${shown.slice(0, start.at)}${mark}${shown.slice(start.at)}`
  }, text)
}
