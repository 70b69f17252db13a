/** Stands for a component's api outside the component; its operations do nothing while none is attached. */
export type Controller<Api extends object = object> = {
  readonly [K in Exclude<keyof Api, 'internal' | 'subscribe'>]: Api[K] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Result | undefined
    : Api[K] | undefined
} & {
  /** Told when the api reports a change, and when an api comes or goes. */
  subscribe(listener: () => void): () => void
}
