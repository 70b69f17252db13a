export interface ModuleClient {
  /** `name` is the module and the command, such as `message.send`. Rejects with `RpcError`, or with what `fetch` threw. */
  call(name: string, input?: unknown): Promise<unknown>
}
