import { Timeline, MwTimelineDescription, MwTimelineItem, MwTimelineTime, MwTimelineTitle } from './timeline.tsx'

const EVENTS = [
  { tone: 'neutral', title: 'Mara made the card', time: '9:12' },
  {
    tone: 'accent',
    title: 'A thread took it up',
    time: '9:40',
    text: 'It reads the release notes of the last year first.',
  },
  { tone: 'warning', title: 'The thread waits for an answer', time: '10:05' },
  { tone: 'destructive', title: 'Three tests failed', time: '10:31' },
  { tone: 'success', title: 'Done', time: '11:02' },
] as const

export const examples = {
  events: (
    <Timeline>
      {EVENTS.map(({ tone, title, time, ...event }) => (
        <MwTimelineItem key={title} tone={tone}>
          <MwTimelineTitle>{title}</MwTimelineTitle>
          <MwTimelineTime full={`3 May, ${time}`}>{time}</MwTimelineTime>
          {'text' in event && <MwTimelineDescription>{event.text}</MwTimelineDescription>}
        </MwTimelineItem>
      ))}
    </Timeline>
  ),
  'one event': (
    <Timeline>
      <MwTimelineItem>
        <MwTimelineTitle>Mara made the card</MwTimelineTitle>
      </MwTimelineItem>
    </Timeline>
  ),
}
