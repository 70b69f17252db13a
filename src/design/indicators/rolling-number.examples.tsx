import { useState } from 'react'
import { Button } from '../button/button.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { RollingNumber } from './rolling-number.tsx'

function Count() {
  const [count, setCount] = useState(9)
  return (
    <MwRow>
      <Button size="small" onClick={() => setCount(count - 1)}>
        Less
      </Button>
      <RollingNumber value={count} />
      <Button size="small" onClick={() => setCount(count + 1)}>
        More
      </Button>
    </MwRow>
  )
}

export const examples = { 'rolls when it changes': Count }
