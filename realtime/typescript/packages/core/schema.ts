type Issue = { readonly message: string; readonly path?: readonly (PropertyKey | { readonly key: PropertyKey })[] }
type Outcome<Output> = { readonly value: Output; readonly issues?: undefined } | { readonly issues: readonly Issue[] }
type Exported = (options: { readonly target: 'draft-2020-12' }) => Record<string, unknown>

/** What a contract needs of a schema, whichever library made it. */
export interface Schema<Input = unknown, Output = Input> {
  readonly '~standard': {
    readonly vendor: string
    readonly validate: (value: unknown) => Outcome<Output> | Promise<Outcome<Output>>
    readonly jsonSchema?: { readonly input: Exported; readonly output: Exported }
    readonly types?: { readonly input: Input; readonly output: Output }
  }
}

/** What may be handed in: defaults can be left out. */
export type InputOf<S> = S extends Schema<infer Input, unknown> ? Input : unknown
/** What validation gives back: defaults are filled in. */
export type OutputOf<S> = S extends Schema<unknown, infer Output> ? Output : unknown

export type ValidationIssue = { readonly message: string; readonly path: string }
export type Validation<Value> =
  | { readonly ok: true; readonly value: Value }
  | { readonly ok: false; readonly issues: readonly ValidationIssue[] }

/** Answers at once, unless the schema itself checks asynchronously. */
export function validate<S extends Schema>(
  schema: S,
  value: unknown,
): Validation<OutputOf<S>> | Promise<Validation<OutputOf<S>>> {
  const outcome = schema['~standard'].validate(value)
  return outcome instanceof Promise ? outcome.then(result<OutputOf<S>>) : result<OutputOf<S>>(outcome)
}

/** For callers that must finish in one step; throws on a schema that can't. */
export function validateNow<S extends Schema>(schema: S, value: unknown): Validation<OutputOf<S>> {
  const validation = validate(schema, value)
  if (validation instanceof Promise) throw new Error('This schema checks asynchronously and can’t be used here.')
  return validation
}

function result<Value>(outcome: Outcome<unknown>): Validation<Value> {
  if (!outcome.issues) return { ok: true, value: outcome.value as Value }
  return { ok: false, issues: outcome.issues.map(({ message, path }) => ({ message, path: pathText(path) })) }
}

const pathText = (path: Issue['path'] = []) =>
  path.map(segment => String(typeof segment === 'object' ? segment.key : segment)).join('.')
