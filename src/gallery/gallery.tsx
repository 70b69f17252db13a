import * as stylex from '@stylexjs/stylex'
import { Suspense, use, useState } from 'react'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Shield } from '#design/states/shield.tsx'
import { Example } from '#design/testing/example.tsx'
import type { Examples, ExamplesModule } from '#design/testing/examples.ts'
import { colorTokens, dimensionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Text } from '#design/type/text.tsx'
import { addressOf, applyView, readView, SWITCHES, type View } from './gallery-view.ts'

/** Loaded when they are shown: a component that doesn't build leaves the others alone. */
const files = import.meta.glob<ExamplesModule>('../**/*.examples.tsx')
const paths = Object.keys(files)
const components = new Map(
  Object.entries(files)
    .map(([path, load]) => [nameOf(path), load] as const)
    .sort(([a], [b]) => a.localeCompare(b)),
)

/** The file's name; where a screen has one of the same name as another component, with the screen's folder. */
function nameOf(path: string): string {
  const [, room = '', file = ''] = /^\.\.\/([^/]+)\/.*?([^/]+)\.examples\.tsx$/.exec(path) ?? []
  const isOnly = paths.filter(other => other.endsWith(`/${file}.examples.tsx`)).length === 1
  return isOnly || room === 'design' ? file : `${room}/${file}`
}

export function Gallery() {
  const [view] = useState(() => readView(location.search))
  applyView(view)
  const shown = (
    <Suspense>
      <Shown view={view} />
    </Suspense>
  )
  if (view.bare !== undefined) return <main {...stylex.props(styles.main)}>{shown}</main>
  return (
    <div {...stylex.props(styles.page)}>
      <nav aria-label="Components" {...stylex.props(styles.index)}>
        {Array.from(components.keys(), name => (
          <Choice key={name} view={{ ...view, component: name, example: undefined }} isChosen={name === view.component}>
            {name}
          </Choice>
        ))}
      </nav>
      <main {...stylex.props(styles.main)}>
        <MwRow gap={6}>
          {Object.entries(SWITCHES).map(([name, choices]) => (
            <Switch key={name} name={name as keyof typeof SWITCHES} choices={choices} view={view} />
          ))}
        </MwRow>
        {shown}
      </main>
    </div>
  )
}

type SwitchProps = { readonly name: keyof typeof SWITCHES; readonly choices: readonly string[]; readonly view: View }

const Switch = ({ name, choices, view }: SwitchProps) => (
  <MwRow as="nav" aria-label={name}>
    {choices.map((choice, index) => {
      const value = index === 0 ? undefined : choice
      return (
        <Choice key={choice} view={{ ...view, [name]: value }} isChosen={view[name] === value}>
          {choice}
        </Choice>
      )
    })}
  </MwRow>
)

type ChoiceProps = { readonly view: View; readonly isChosen: boolean; readonly children: string }

const Choice = ({ view, isChosen, children }: ChoiceProps) => (
  <a
    href={addressOf(view)}
    aria-current={isChosen || undefined}
    {...stylex.props(styles.choice, isChosen && styles.chosen)}
  >
    {children}
  </a>
)

const loaded = new Map<string, Promise<ExamplesModule>>()
function load(name: string) {
  const known = loaded.get(name) ?? components.get(name)?.() ?? Promise.reject(new Error(`No component “${name}”`))
  loaded.set(name, known)
  return known
}

function Shown({ view }: { readonly view: View }) {
  if (view.component === undefined) return <Text muted>Choose a component.</Text>
  const { examples, coveringExamples = {} } = use(load(view.component))
  const { example } = view
  const all: Examples = { ...examples, ...coveringExamples }
  const chosen = example === undefined ? examples : { [example]: all[example] }
  return (
    <MwStack gap={6}>
      <MwHeading level="h1">{view.component}</MwHeading>
      {Object.entries(chosen).map(([label, content]) => (
        <section key={label} aria-label={label} {...stylex.props(styles.example)}>
          <Text variant="caption" muted>
            {label}
          </Text>
          <div>
            {/* An example that fails says so in its own place. */}
            <Shield fallback={error => <Text>{String(error)}</Text>}>
              <Example of={content} />
            </Shield>
          </div>
        </section>
      ))}
      {example === undefined &&
        Object.keys(coveringExamples).map(label => (
          <Choice key={label} view={{ ...view, example: label }} isChosen={false}>
            {label}
          </Choice>
        ))}
    </MwStack>
  )
}

const styles = stylex.create({
  page: { display: 'flex', minHeight: '100dvh' },
  index: {
    borderInlineEndColor: colorTokens.borderDefault,
    borderInlineEndStyle: 'solid',
    borderInlineEndWidth: strokeTokens.widthHairline,
    display: 'flex',
    flexDirection: 'column',
    flexShrink: 0,
    padding: spaceTokens.size4,
    width: dimensionTokens.widthSidebarMinimum,
  },
  main: {
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size6,
    minWidth: 0,
    padding: spaceTokens.size6,
  },
  example: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size2 },
  choice: { color: colorTokens.textMuted, textDecoration: 'none' },
  chosen: { color: colorTokens.textAccent },
})
