import { testContract } from '../testing/test-contract.ts'
import { change } from './contract.ts'

const triage = (scores: object) => ({ id: 'c', triage: { needsReview: true, summary: 's', model: 'm', ...scores } })
const chapter = { title: 't', prose: 'p', files: [] }
const guide = (points: number, chapters: number) => ({
  id: 'c',
  guide: { whatLanded: Array(points).fill('w'), worthKnowing: [], chapters: Array(chapters).fill(chapter) },
})
const landing = { placeId: 'p', title: 't'.repeat(256) }

testContract(change, {
  land: {
    takes: [landing],
    refuses: [
      { ...landing, title: 't'.repeat(257) },
      { ...landing, pullRequestNumber: 0 },
      { ...landing, pullRequestUrl: 'pull/12' },
    ],
  },
  triage: {
    takes: [triage({ blastRadius: 2.5, weakensChecks: 1 })],
    refuses: [triage({ blastRadius: 3.5 }), triage({ weakensChecks: 1.1 })],
  },
  writeGuide: { takes: [guide(8, 12)], refuses: [guide(9, 1), guide(1, 0), guide(1, 13)] },
  listForPlace: { refuses: [{ placeId: 'p', limit: 201 }] },
})
