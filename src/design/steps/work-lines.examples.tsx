import { Button } from '../button/button.tsx'
import { MwStack } from '../layout/stacks.tsx'
import { MwMessagePlanTitle, MwMessageStep, MwMessageStepList, MwMessageStepProgress } from './plan.tsx'
import { MwMessageIdeaNote, MwMessageStepLine, MwMessageToolLine } from './work-lines.tsx'

const LONG = 'src/conversation/sending/retry.ts and 14 other files in which somebody waits for the answer of a server'

export const examples = {
  'work that goes on': (
    <div>
      <MwMessageIdeaNote label="Looking for the place where the width is kept">
        The sidebar reads it when it opens. Nobody writes it back.
      </MwMessageIdeaNote>
      <MwMessageStepLine label="Read the settings of the window" defaultOpen>
        <MwMessageToolLine name="search" detail="“sidebarWidth”" />
        <MwMessageToolLine name="read" detail={LONG}>
          {'export const sidebarWidth = 244\nexport const sidebarMinimum = 212'}
        </MwMessageToolLine>
        <MwMessageToolLine name="run" detail="npm test" status="failed" defaultOpen>
          {'1 of 214 failed\n  keeps its width: expected 244, got 212'}
        </MwMessageToolLine>
      </MwMessageStepLine>
      <MwMessageStepLine label="Change the settings" status="failed" />
      <MwMessageToolLine
        name="edit"
        detail={
          <Button variant="link" size="inline">
            window-settings.ts
          </Button>
        }
        status="running"
      />
      <MwMessageIdeaNote label="Thinking about the narrow window" active />
    </div>
  ),
  narrow: (
    <div style={{ width: 260 }}>
      <MwMessageToolLine name="read" detail={LONG}>
        Text
      </MwMessageToolLine>
      <MwMessageToolLine name="read" detail={LONG} />
      <MwMessageIdeaNote label={LONG}>Text</MwMessageIdeaNote>
      <MwMessageIdeaNote label={LONG} />
    </div>
  ),
  'a plan': (
    <MwStack>
      <MwMessagePlanTitle>Four steps</MwMessagePlanTitle>
      <MwMessageStepProgress done={1} total={4} />
      <MwMessageStepList>
        <MwMessageStep state="done">Read the settings</MwMessageStep>
        <MwMessageStep state="active">Keep the width</MwMessageStep>
        <MwMessageStep state="queued">Run the checks</MwMessageStep>
        <MwMessageStep>Open a pull request</MwMessageStep>
      </MwMessageStepList>
    </MwStack>
  ),
}
