import { useState } from 'react'

/** An answer stays while it is read again, and goes as soon as something else is asked for. */
export function useLastAnswer<Answer>(answer: Answer | undefined, asked?: string): Answer | undefined {
  const [last, setLast] = useState({ asked, answer })
  const isSame = last.asked === asked
  if (!isSame || (answer !== undefined && answer !== last.answer)) setLast({ asked, answer })
  return answer === undefined && isSame ? last.answer : answer
}
