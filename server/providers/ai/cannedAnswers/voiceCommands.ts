import type { CannedAnswer } from '../../standIns'

export default [
  {
    phrase: 'You are the voice command centre',
    answer: { intent: 'SCHEDULE_EVENT', payload: { title: 'Dentysta' }, feedback: 'Dodaję do kalendarza.' },
  },
] satisfies CannedAnswer[]
