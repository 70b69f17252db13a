import { lookUp } from '#src/lib/look-up.ts'

type Refusal = { readonly code: string; readonly message?: string }

const texts: Readonly<Record<string, string>> = {
  UNAUTHENTICATED: "You're signed out, so this didn't go through. Sign in again, then try once more.",
  ALREADY_LINKED:
    'This project already keeps its code in step with a repository. Unlink that one first, then link this one.',
  NOT_FOUND: 'This project’s link couldn’t be found. Reload the project and try again.',
  INVALID_INPUT: 'That repository couldn’t be used. Pick it again, or pick another.',
  NOT_PAUSED:
    'This branch is already in step, so there is nothing to answer. Reload the project to see where it stands.',
}

/** Says why a link wasn't made or changed. `action` goes on from "You can't". */
export function repositoryLinkProblem({ code, message }: Refusal, action: string, fallback: string): string {
  if (code === 'FORBIDDEN' || code === 'DENIED') {
    if (message && message !== 'Not allowed') return message
    return `You can't ${action}. A server owner or administrator can, so ask one, or ask them to give you the right.`
  }
  return lookUp(texts, code) ?? ((code !== 'INTERNAL' && message) || fallback)
}
