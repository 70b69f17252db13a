import { createHighlighterCoreSync } from 'shiki/core'
import { createJavaScriptRegexEngine } from 'shiki/engine/javascript'
import { grammars } from './code-languages.ts'
import { codeColorClass, messageCodeTheme } from './code-theme.ts'
import type { CodePiece, WrittenCode } from './colored-code.tsx'

const highlighter = createHighlighterCoreSync({
  themes: [messageCodeTheme],
  langs: [],
  engine: createJavaScriptRegexEngine({ forgiving: true }),
})

addEventListener(
  'message',
  ({ data }: MessageEvent<WrittenCode>) => void colored(data).then(pieces => postMessage(pieces)),
)

async function colored({ code, language }: WrittenCode): Promise<readonly CodePiece[]> {
  if (!highlighter.getLoadedLanguages().includes(language))
    highlighter.loadLanguageSync((await grammars[language]()).default)
  const lines = highlighter.codeToTokensBase(code, { lang: language, theme: 'marrowind', tokenizeTimeLimit: 0 })
  const pieces: CodePiece[] = []
  for (const [index, tokens] of lines.entries())
    for (const { content, color } of index > 0 ? [{ content: '\n', color: undefined }, ...tokens] : tokens) {
      const className = codeColorClass(color)
      const last = pieces.at(-1)
      if (last && !last.className && !className) pieces[pieces.length - 1] = { text: last.text + content }
      else pieces.push({ text: content, className })
    }
  return pieces
}
