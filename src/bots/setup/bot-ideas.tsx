import * as stylex from '@stylexjs/stylex'
import { OutlineButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { Reveal } from '#design/motion/reveal.tsx'
import { motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'

const ideas = [
  'Pick a movie for game night and run a quick vote',
  'Welcome new people and show them around',
  'Post a trivia question every evening',
  "Sum up what I missed when I've been away",
]

type BotIdeasProps = { readonly show: boolean; readonly onPick: (idea: string) => void }

/** Sentences to begin with. */
export const BotIdeas = ({ show, onPick }: BotIdeasProps) => (
  <Reveal show={show}>
    <MwStack gap={2} {...stylex.props(styles.block)}>
      <Meta as="p">Or start from an idea</Meta>
      <MwStack as="ul" gap={1} padding={0} aria-label="Bot ideas">
        {ideas.map((idea, index) => (
          <li key={idea} {...stylex.props(entrances.rise, afterSteps(index), styles.idea)}>
            <OutlineButton align="start" className={button} onClick={() => onPick(idea)}>
              <MwIcon name="idea" size="small" />
              {idea}
            </OutlineButton>
          </li>
        ))}
      </MwStack>
    </MwStack>
  </Reveal>
)

const MOVES = ':is(:hover):not(.reduce-motion *)'

const styles = stylex.create({
  block: { paddingBlockStart: spaceTokens.size3 },
  idea: {
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'translate',
    translate: { default: 'none', [MOVES]: '0 -1px', '@media (prefers-reduced-motion: reduce)': 'none' },
  },
  button: { height: 'auto', minHeight: '2.25rem', width: '100%' },
})
const { className: button } = stylex.props(styles.button)
