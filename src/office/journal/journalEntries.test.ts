import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { journalEntries, type JournalSources } from './journalEntries'

test('a record gives an entry, and another one when it was closed, each at its own moment', () => {
  const sources = {
    calls: [
      { id: '1', timestamp: '2026-03-03T10:00', wynik: 'nieodebral', performedBy: 'ala.nowak@biuro.pl' },
      { id: '2', leadId: 'k', timestamp: '2026-03-03T09:00', wynik: 'odebral', performedBy: 'jan@biuro.pl' },
    ],
    requests: [
      {
        id: '1',
        question: 'Zniżka?',
        bossName: 'Jan',
        createdAt: '2026-03-02T10:00',
        decidedAt: '2026-03-05T10:00',
        decidedBy: 'jan@biuro.pl',
        status: 'approved',
        answer: '5%',
      },
    ],
    tasks: [{ id: '1', title: 'Papier', createdAt: '2026-03-04T10:00', status: 'open' }],
    contacts: [],
    mails: [],
    deadlines: [],
  } as unknown as JournalSources

  const leads = [{ id: 'k', name: 'Zofia Klientka' }] as Lead[]
  expect(journalEntries(sources, new Map([['jan@biuro.pl', 'Jan Doradca']]), leads)).toMatchObject([
    { id: 'rd-1', title: 'Zniżka?', detail: 'ZGODA', answer: '5%', who: 'Jan Doradca', closing: true },
    { id: 'tk-1', title: 'Papier', detail: 'zlecone: sekretariat' },
    { id: 'c-1', title: 'Rozmowa', detail: 'Nie odebrał', who: 'Ala Nowak' },
    { id: 'c-2', title: 'Zofia Klientka', who: 'Jan Doradca' },
    { id: 'rq-1', title: 'Zniżka?', detail: 'wysłane do: Jan' },
  ])
})
