import { type CodeLines, findCodeLines } from './code-lines.ts'

/** Stands for `\|` until the text is parsed, so that an escaped pipe never takes part in a spoiler's mark. */
export const ESCAPED_PIPE = '\uE000'

const HAS_OWN_MARKS = /(?:^|\n)(?:>>> |-# \S| {0,3}>)|\\\|/
const QUOTES_REST = '>>> '
const SUBTEXT = /^-# \S/
const QUOTE = /^ {0,3}>/

/** `[api]: done`, also in a list or a quote. What `[//]: # (words)` hides is meant to be hidden. */
const DEFINITION = /^((?:[\s>*+-]|\d+[.)])*)(\[(?!\/\/)[^\]]{1,200}\]):/
const NAMED = /\[[^[\]]{1,200}\](?![:(])/g

/** Rewrites what a markdown parser doesn't know: `>>> ` quotes all that follows, and `-# ` lines stand alone. */
export function chatMarkdownPrepass(typed: string): string {
  const text = showDefinitions(typed)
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

/** Markdown hides the line that says where a link leads. Without such a link it is a line like any other. */
function showDefinitions(text: string): string {
  if (!text.includes(']:')) return text
  const code = findCodeLines(text)
  const named = new Set(text.toLowerCase().match(NAMED))
  const show = (line: string) =>
    line.replace(DEFINITION, (all, before: string, name: string) =>
      named.has(name.toLowerCase()) ? all : `${before}\\${name}:`,
    )
  return text
    .split('\n')
    .map((line, number) => (code.all.has(number) ? line : show(line)))
    .join('\n')
}
