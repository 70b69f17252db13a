import { isShapeError } from './check-shape.ts'

export const asError = (reason: unknown): Error => (reason instanceof Error ? reason : new Error(String(reason)))

export function errorCode(error: unknown): string {
  const code = memberOf(error, 'code')
  return typeof code === 'string' ? code : 'INTERNAL'
}

export function errorStatus(error: unknown): number | undefined {
  const status = memberOf(error, 'status')
  return typeof status === 'number' ? status : undefined
}

/** Whether somebody else has changed it since, so that it wasn't sent: the person decides whose stays. */
export const isOvertaken = (error: unknown): boolean =>
  errorCode(error) === 'OVERTAKEN' || (error instanceof Error && isOvertaken(error.cause))

/** Whether the same read may well succeed later, so that the rows at hand can stand in for its answer. */
export function isTransient(error: unknown): boolean {
  if (isShapeError(error)) return false
  const status = errorStatus(error)
  return status === undefined ? errorCode(error) === 'INTERNAL' : status >= 500 || status === 0
}

/** For failures that nobody waits for. `name` is the collection or the view. */
export const logFailure =
  (name: string) =>
  (error: unknown): void =>
    console.error(`live: ${name}`, error)

const memberOf = (error: unknown, name: string): unknown =>
  error instanceof Error && name in error ? Reflect.get(error, name) : undefined
