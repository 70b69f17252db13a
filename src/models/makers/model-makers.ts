import type { CSSProperties } from 'react'
import { lookUp } from '#src/lib/look-up.ts'

/** How the mark of somebody who makes something looks. */
export type Brand = {
  readonly label: string
  readonly color?: string
  /** The address of a picture in colours of its own. */
  readonly art?: string
  /** The address of a shape, drawn in the colour of the text around it … */
  readonly mark?: string
  /** … or in the brand's own. */
  readonly tinted?: boolean
  /** Letters that stand in for a logo. */
  readonly monogram?: string
}

const logos = import.meta.glob<string>('./logos/*.svg', { eager: true, import: 'default', query: '?inline' })
const logo = (name: string) => logos[`./logos/${name}.svg`]

export const vercelMark = logo('vercel')

/** Who makes models, and the gateways through which they are reached. */
export const modelMakers = {
  alibaba: { label: 'Alibaba', color: '#FF6003', art: logo('alibaba') },
  amazon: { label: 'Amazon', color: '#8B4DFF', art: logo('amazon') },
  anthropic: { label: 'Anthropic', color: '#D97757', mark: logo('anthropic'), tinted: true },
  bytedance: { label: 'ByteDance', color: '#325AB4', art: logo('bytedance') },
  cloudflare: { label: 'Cloudflare', color: '#F38020', art: logo('cloudflare') },
  cohere: { label: 'Cohere', color: '#39594D', art: logo('cohere') },
  deepseek: { label: 'DeepSeek', color: '#4D6BFE', art: logo('deepseek') },
  fireworks: { label: 'Fireworks', color: '#5019C5', art: logo('fireworks') },
  google: { label: 'Google', color: '#4285F4', art: logo('google') },
  ibm: { label: 'IBM', color: '#0F62FE', mark: logo('ibm'), tinted: true },
  inception: { label: 'Inception', mark: logo('inception') },
  inclusionai: { label: 'inclusionAI', color: '#144DFF', art: logo('inclusionai') },
  meituan: { label: 'Meituan', color: '#29E154', mark: logo('meituan'), tinted: true },
  meta: { label: 'Meta', color: '#0082FB', art: logo('meta') },
  minimax: { label: 'MiniMax', color: '#F23F5D', art: logo('minimax') },
  mistral: { label: 'Mistral', color: '#FA520F', art: logo('mistral') },
  moonshotai: { label: 'Moonshot AI', color: '#1783FF', mark: logo('moonshotai'), tinted: true },
  nvidia: { label: 'NVIDIA', color: '#76B900', art: logo('nvidia') },
  openai: { label: 'OpenAI', mark: logo('openai') },
  reflection: { label: 'Reflection', color: '#3F6212', mark: logo('reflection') },
  sakana: { label: 'Sakana AI', color: '#E10600', art: logo('sakana') },
  stepfun: { label: 'StepFun', color: '#0160FF', art: logo('stepfun') },
  tencent: { label: 'Tencent', color: '#0052D9', art: logo('tencent') },
  vercel: { label: 'Vercel', mark: vercelMark },
  'workers-ai': { label: 'Workers AI', color: '#F38020', art: logo('workers-ai') },
  xai: { label: 'xAI', mark: logo('xai') },
  xiaomi: { label: 'Xiaomi', color: '#FF6900', monogram: 'Mi' },
  zai: { label: 'Z.ai', mark: logo('zai') },
  humansand: { label: 'Humans&' },
  liquid: { label: 'Liquid AI' },
  paperinstruments: { label: 'Paper Instruments' },
  quiverai: { label: 'Quiver AI' },
  thinkingmachines: { label: 'Thinking Machines' },
} as const satisfies Readonly<Record<string, Brand>>

/** What ids of models call a maker besides. */
const makerAliases: Readonly<Record<string, keyof typeof modelMakers>> = {
  'deepseek-ai': 'deepseek',
  mistralai: 'mistral',
  'zai-org': 'zai',
  'ibm-granite': 'ibm',
  qwen: 'alibaba',
  spacexai: 'xai',
  moonshot: 'moonshotai',
}

const WORKERS_AI = 'workers-ai/@cf/'

/** The maker's key. Models of one gateway name their maker only in their id. */
export function makerOf({ id, provider }: { readonly id: string; readonly provider: string }): string {
  const [maker = ''] = id.startsWith(WORKERS_AI) ? id.slice(WORKERS_AI.length).split('/', 1) : [provider]
  return mainKey(maker)
}

/** A maker that the table lacks is known by its key. */
export function makerBrand(key: string): Brand {
  const main = mainKey(key)
  return isMaker(main) ? modelMakers[main] : { label: main.charAt(0).toUpperCase() + main.slice(1) }
}

export const makerLabel = (key: string): string => makerBrand(key).label

/** Lets styles read the maker's colour as `--brand`. */
export function brandStyle(key: string): CSSProperties | undefined {
  const { color } = makerBrand(key)
  return color ? ({ '--brand': color } as CSSProperties) : undefined
}

const mainKey = (key: string): string => lookUp(makerAliases, key) ?? key
const isMaker = (key: string): key is keyof typeof modelMakers => Object.hasOwn(modelMakers, key)
