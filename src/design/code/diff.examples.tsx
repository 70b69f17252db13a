import { Diff, MwDiffFile, MwDiffFileHeader, MwDiffFilePath, MwDiffHunk, MwDiffLine, MwDiffStat } from './diff.tsx'

export const examples = {
  files: (
    <Diff>
      <MwDiffFile>
        <MwDiffFileHeader>
          <MwDiffFilePath>src/sending/retry.ts</MwDiffFilePath>
          <MwDiffStat additions={2} deletions={1} />
        </MwDiffFileHeader>
        <MwDiffHunk>
          <MwDiffLine number={9}>{'export async function retry(send: Send) {'}</MwDiffLine>
          <MwDiffLine kind="removed" number={10}>
            {'  const response = await send()'}
          </MwDiffLine>
          <MwDiffLine kind="added" number={10}>
            {'  const controller = new AbortController()'}
          </MwDiffLine>
          <MwDiffLine kind="added" number={11}>
            {'  const response = await send(controller.signal)'}
          </MwDiffLine>
          <MwDiffLine number={12}>{'  return response.ok ? response : retry(send)'}</MwDiffLine>
        </MwDiffHunk>
      </MwDiffFile>
      <MwDiffFile>
        <MwDiffFileHeader>
          <MwDiffFilePath>src/sending/send.ts</MwDiffFilePath>
          <MwDiffStat additions={0} deletions={12} />
        </MwDiffFileHeader>
      </MwDiffFile>
    </Diff>
  ),
  'a path that is too long': (
    <div style={{ width: 280 }}>
      <Diff>
        <MwDiffFile>
          <MwDiffFileHeader>
            <MwDiffFilePath>packages/client/src/conversation/sending/retry.ts</MwDiffFilePath>
            <MwDiffStat additions={128} deletions={4} />
          </MwDiffFileHeader>
        </MwDiffFile>
      </Diff>
    </div>
  ),
}
