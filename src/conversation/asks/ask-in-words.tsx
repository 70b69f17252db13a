import { type FormEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import type { TextAnswer } from './ask-card.tsx'
import type { AskAnswer } from './use-ask-answer.ts'

const MAX_LENGTH = 8000

type AskInWordsProps = TextAnswer & { readonly answer: AskAnswer }

export function AskInWords({ label, placeholder = 'Type your answer…', onSubmit, answer }: AskInWordsProps) {
  const [text, setText] = useState('')
  const words = text.trim()
  const submit = async (event: FormEvent) => {
    event.preventDefault()
    if (!words || answer.isPending) return
    if ((await answer.write(() => onSubmit(words))) !== false) setText('')
  }
  return (
    <form onSubmit={submit}>
      <MwRow gap={2} wrap={false}>
        <Input
          aria-label={label}
          placeholder={placeholder}
          maxLength={MAX_LENGTH}
          disabled={answer.isPending}
          value={text}
          onChange={event => setText(event.currentTarget.value)}
        />
        <Button
          type="submit"
          size="small"
          aria-label={label}
          disabled={answer.isPending || !words}
          data-agent-confirm="Answers this question as you"
        >
          {answer.isWriting ? 'Sending…' : 'Answer'}
        </Button>
      </MwRow>
    </form>
  )
}
