import type { OutputOf, Schema } from '#core/schema.ts'
import type { StoreService, StoreTable } from './stores.ts'
import { WINDOWS, type WindowName } from './windows.ts'

/** An expected failure of a procedure: the page gets its code as an answer. */
export class Failure extends Error {
  override readonly name = 'Failure'
  readonly failure = true
  readonly code: string
  readonly data: unknown

  constructor(code: string, data: unknown = {}) {
    super(code)
    this.code = code
    this.data = data
  }
}

export type Trust = `window:${WindowName}`

export type Call<Input, Code extends string, Stores extends StoreTable> = {
  readonly input: Input
  /** Ends the procedure with one of its declared failures. */
  fail(this: void, code: Code, data?: unknown): never
  readonly stores: StoreService<Stores>
}

/** Work that pages may ask of the main process. */
export type Procedure<
  Input = unknown,
  Output = unknown,
  Code extends string = string,
  Stores extends StoreTable = StoreTable,
> = {
  /** The windows that may call it; none when it is empty. */
  readonly trust: readonly WindowName[]
  readonly input?: Schema
  run(call: Call<Input, Code, Stores>): Output | Promise<Output>
}

export type Router = Readonly<Record<string, Procedure>>

export const defineRouter = <const Procedures extends Router>(procedures: Procedures): Procedures => procedures

export type ProcedureBuilder<Input, Code extends string, Stores extends StoreTable> = {
  trust(...names: readonly Trust[]): ProcedureBuilder<Input, Code, Stores>
  input<S extends Schema>(schema: S): ProcedureBuilder<OutputOf<S>, Code, Stores>
  /** Declares the codes that the procedure answers, each with the schema of its data. */
  errors<const Codes extends Readonly<Record<string, Schema>>>(
    codes: Codes,
  ): ProcedureBuilder<Input, keyof Codes & string, Stores>
  handler<Output>(
    run: (call: Call<Input, Code, Stores>) => Output | Promise<Output>,
  ): Procedure<Input, Output, Code, Stores>
}

/** Each step gives a new builder, so that a common beginning can be shared. */
export function procedureBuilder<Stores extends StoreTable>(): ProcedureBuilder<undefined, never, Stores> {
  return builder<undefined, never, Stores>([])
}

function builder<Input, Code extends string, Stores extends StoreTable>(
  trust: readonly WindowName[],
  input?: Schema,
): ProcedureBuilder<Input, Code, Stores> {
  return {
    trust: (...names) =>
      builder(
        WINDOWS.filter(name => names.includes(`window:${name}`)),
        input,
      ),
    input: schema => builder(trust, schema),
    errors: () => builder(trust, input),
    handler: run => ({ trust, input, run }),
  }
}
