import type { createRouters } from '../../../app/rpc/routers.ts'
import type { appRouter } from '../../../app/runtime/app-router.ts'
import type { Answer } from './host.ts'

type Routers = ReturnType<typeof createRouters> & { readonly app: ReturnType<typeof appRouter> }

type Procedure<Input, Code> = { run(call: { input: Input; fail(code: Code): never }): unknown }
type Value<Output> = Awaited<Output> extends void | undefined ? null : Awaited<Output>

/** What `call` of the page global `quorvex` reaches: a path is the router's name, a point and the procedure's name. */
export type HostProcedures = {
  readonly [Router in keyof Routers]: {
    readonly [Name in keyof Routers[Router]]: Routers[Router][Name] extends Procedure<
      infer Input,
      infer Code extends string
    > & { run(...call: never[]): infer Output }
      ? (...input: undefined extends Input ? [] : [input: Input]) => Promise<Answer<Value<Output>, Code>>
      : never
  }
}
