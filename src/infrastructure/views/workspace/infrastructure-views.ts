import { flushSync } from 'react-dom'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { type ComponentContext, kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchChanges } from '#kit/core/state/watch-changes.ts'
import { composeTokenGuard } from '../format/compose-token.ts'
import { viewCatalog } from '../format/view-catalog.ts'
import { checkedViewSchema, type ViewDefinition } from '../format/view-definition.ts'

const NAME = 'infrastructure-views'
const MAX_TOKEN = 200

const options = {
  /** Changes with all that a composed view would be based on. */
  composeContext: 'string',
  onCompose: kind<(view: ViewDefinition) => void>('callback'),
} as const

type State = { composeToken: string }

/** The workspace of views, in which agents can put a view for a person to review. */
const infrastructureViews = defineComponent({
  name: NAME,
  options,
  state: (): State => ({ composeToken: '' }),
  api: context => infrastructureViewsApi(context),
  slots: define => ({ root: define({}), description: define({ props: { view: 'key' } }) }),
  agent: { actions: ['readViewCatalog', 'prepareCompose', 'compose'] },
  controlled: ['composeToken'],
})

export const { Root: ViewsRoot, Description: ViewsDescription } = bindParts(infrastructureViews, {
  root: 'section',
  description: 'section',
})

function infrastructureViewsApi(context: ComponentContext<typeof options, State>) {
  const guard = composeTokenGuard()
  const composeContext = () => context.options().composeContext ?? ''
  let known = composeContext()
  let stopWatching: (() => void) | undefined

  context.onOptions(({ composeContext: next = '' }) => {
    if (next === known) return
    known = next
    guard.invalidate()
  })
  context.onDestroy(() => stopWatching?.())

  return {
    /** What views are made of, and how. */
    readViewCatalog: () => viewCatalog,

    prepareCompose() {
      // Only now, with the first token: agents are there, and their changes can be heard.
      stopWatching ??= watchChanges(({ component }) => component !== NAME && guard.invalidate(), {
        within: () => context.element('root'),
      })
      context.store.set({ composeToken: guard.prepare(composeContext()) })
    },

    compose(definition: unknown, token: unknown) {
      if (typeof token !== 'string' || token.length === 0 || token.length > MAX_TOKEN) {
        throw new Error(
          'Prepare the current workspace with prepareCompose, read its composeToken, then pass args: [view, composeToken].',
        )
      }
      const { data: view, error } = checkedViewSchema.safeParse(definition)
      if (!view) throw new Error(error?.issues.map(({ message }) => message).join(' '))
      // The repeated call is compared with the workspace as it is after the view has come.
      const apply = () => flushSync(() => context.options().onCompose?.(view))
      guard.compose({ token, context: composeContext, view, apply })
    },
  }
}
