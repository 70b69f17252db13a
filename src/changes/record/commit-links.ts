export type CommitLinks = {
  readonly pullRequest?: { readonly number: number; readonly label: string; readonly url: string }
  readonly commitUrl?: string
  readonly commitLabel?: string
}

const PULL_REQUEST = /^https:\/\/github\.com\/([^/]+\/[^/]+)\/pull\/(\d+)/i
const COMMIT = /^https:\/\/github\.com\/[^/]+\/[^/]+\/commit\/([\da-f]{7,40})/i

/** Where a change can be read outside, from its address and its commit. */
export function commitLinks(url?: string, sha?: string): CommitLinks {
  const label = sha ? { commitLabel: shortSha(sha) } : {}
  if (!url) return label
  const [, repository, number] = PULL_REQUEST.exec(url) ?? []
  if (repository) {
    const pullRequest = { number: Number(number), label: `PR #${number}`, url }
    return { pullRequest, ...(sha && { commitUrl: `https://github.com/${repository}/commit/${sha}` }), ...label }
  }
  const commit = COMMIT.exec(url)?.[1]
  const fallback = commit ? shortSha(commit) : url.replace(/^https:\/\/(?:github\.com\/)?/i, '')
  return { ...(/^https:\/\//i.test(url) && { commitUrl: url }), commitLabel: fallback, ...label }
}

export const shortSha = (sha: string): string => sha.slice(0, 7)
