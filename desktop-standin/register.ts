import Module, { register } from 'node:module'

/** Lets `electron` mean the stand-in, for the application and for every package that asks for it. */
const names = /^electron(\/(main|common))?$/
const index = new URL('./index.mjs', import.meta.url).href

// for `import`
const hook = `export const resolve = (name, context, next) =>
  ${names}.test(name) ? { url: ${JSON.stringify(index)}, shortCircuit: true } : next(name, context)`
register(`data:text/javascript,${encodeURIComponent(hook)}`)

// for `require`
const { default: electron }: { default: unknown } = await import(index)
const loader = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown }
const load = loader._load
loader._load = (name, ...rest) => (names.test(name) ? electron : load.call(Module, name, ...rest))
