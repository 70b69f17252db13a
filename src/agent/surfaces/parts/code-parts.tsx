import { isRecord } from '#core/json-schema.ts'
import { MwStackTraceFrame, MwStackTraceFrames, MwStackTraceMessage, StackTrace } from '#design/charts/stack-trace.tsx'
import {
  Diff,
  MwDiffFile,
  MwDiffFileHeader,
  MwDiffFilePath,
  MwDiffHunk,
  MwDiffLine,
  MwDiffStat,
} from '#design/code/diff.tsx'
import { oneOf, textOf } from '../bindings.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { LogLines } from './log-lines.tsx'

type Frame = Readonly<Record<string, unknown>>

export const codeParts = ({ rows, string }: SurfaceContext) => {
  const records = (value: unknown, base: string) => rows(value, base).filter(isRecord)
  return {
    LogView: ({ label, lines }, base) => <LogLines label={string(label, base)} lines={records(lines, base)} />,
    Diff: ({ files }, base) => (
      <Diff>
        {records(files, base).map(({ path, additions, deletions, lines }, index) => (
          <MwDiffFile key={textOf(path) ?? index}>
            <MwDiffFileHeader>
              <MwDiffFilePath>{textOf(path)}</MwDiffFilePath>
              <MwDiffStat additions={Number(additions)} deletions={Number(deletions)} />
            </MwDiffFileHeader>
            {Array.isArray(lines) && lines.length > 0 && (
              <MwDiffHunk>
                {lines.filter(isRecord).map(({ kind, number, text }, position) => (
                  <MwDiffLine
                    key={position}
                    kind={oneOf(kind, ['added', 'removed'], 'context')}
                    number={textOf(number)}
                  >
                    {textOf(text)}
                  </MwDiffLine>
                ))}
              </MwDiffHunk>
            )}
          </MwDiffFile>
        ))}
      </Diff>
    ),
    StackTrace: ({ label, message, frames }, base) => (
      <StackTrace aria-label={string(label, base)}>
        {message !== undefined && <MwStackTraceMessage>{string(message, base)}</MwStackTraceMessage>}
        {runsOf(records(frames, base)).map(({ library, label: folded, frames: run }, index) => {
          const lines = run.map((frame, position) => (
            <MwStackTraceFrame key={position} library={library} location={textOf(frame.location)}>
              {textOf(frame.function)}
            </MwStackTraceFrame>
          ))
          return library ? (
            <MwStackTraceFrames key={index} label={folded}>
              {lines}
            </MwStackTraceFrames>
          ) : (
            lines
          )
        })}
      </StackTrace>
    ),
  } satisfies Record<string, PartRenderer>
}

type Run = { readonly library: boolean; readonly label: string; readonly frames: readonly Frame[] }

/** Frames that follow each other and are all of libraries, or all of the application. */
function runsOf(frames: readonly Frame[]): readonly Run[] {
  const runs: { library: boolean; frames: Frame[] }[] = []
  for (const frame of frames) {
    const library = frame.library === true
    const last = runs.at(-1)
    if (last?.library === library) last.frames.push(frame)
    else runs.push({ library, frames: [frame] })
  }
  const first = runs.find(({ library }) => library)
  return runs.map(run => {
    const count = run.frames.length
    return { ...run, label: `${count}${run === first ? '' : ' more'} library ${count === 1 ? 'frame' : 'frames'}` }
  })
}
