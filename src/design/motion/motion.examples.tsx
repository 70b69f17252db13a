import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Button } from '../button/button.tsx'
import { MwRow, MwStack } from '../layout/stacks.tsx'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { afterSteps, entrances } from './entrances.ts'
import { Presence, PresenceItem } from './presence.tsx'
import { Reveal } from './reveal.tsx'

function Entrances() {
  const [round, setRound] = useState(0)
  return (
    <MwStack key={round} align="start">
      <Button onClick={() => setRound(round + 1)}>Again</Button>
      {Object.entries(entrances).map(([name, entrance], index) => (
        <div key={name} {...stylex.props(surfaceStyles.item, entrance, afterSteps(index * 3))}>
          {name}
        </div>
      ))}
    </MwStack>
  )
}

function List() {
  const [items, setItems] = useState([1, 2, 3])
  return (
    <MwStack align="start">
      <MwRow>
        <Button onClick={() => setItems([Math.max(0, ...items) + 1, ...items])}>Add</Button>
        <Button onClick={() => setItems(items.toSpliced(1, 1))}>Remove the second</Button>
      </MwRow>
      <MwStack as="ul" padding={0} className={stylex.props(styles.list).className}>
        <Presence initial={false}>
          {items.map(item => (
            <PresenceItem key={item} as="li" preset="side">
              Row {item}
            </PresenceItem>
          ))}
        </Presence>
      </MwStack>
    </MwStack>
  )
}

function Block() {
  const [show, setShow] = useState(true)
  return (
    <div>
      <Reveal show={show}>
        <div {...stylex.props(surfaceStyles.item)}>The connection is lost.</div>
      </Reveal>
      <Button onClick={() => setShow(!show)}>{show ? 'Hide' : 'Show'}</Button>
    </div>
  )
}

const styles = stylex.create({ list: { position: 'relative' } })

export const examples = {
  entrances: Entrances,
  'a list whose rows come and go': List,
  'a block that comes and goes': Block,
}
