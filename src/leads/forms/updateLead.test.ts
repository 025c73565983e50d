import { expect, test } from 'vitest'
import { leadUpdate } from './updateLead'

const editor = { user: { email: 'me@biuro.pl' }, allUsersDisplayList: [{ uid: 'ewa', email: 'Ewa@biuro.pl' }] }
const lead = { id: 'l', agentEmail: 'me@biuro.pl', status: 'Kontakt', source: 'Facebook' }
const byHand = 'Zaktualizowano dane kontaktu (Edycja ręczna). Źródło: '

test.each([
  [
    'takes a lead into service that is still new when the edit arrives',
    { status: 'Nowy' },
    { phone: '600' },
    { phone: '600', status: 'W obsłudze', statusOver: 'Nowy' },
    'Zaktualizowano dane kontaktu. System automatycznie zmienił status na: W obsłudze.',
  ],
  [
    'hands over',
    {},
    { agentEmail: 'Ewa@biuro.pl' },
    { agentEmail: 'ewa@biuro.pl', agentUid: 'ewa', agentOver: 'me@biuro.pl', status: 'Nowy' },
    'PRZEKAZANIE: Zmieniono opiekuna na Ewa@biuro.pl. Status: NOWY',
  ],
  [
    'hands over a client who has bought',
    { status: 'Polisa sprzedana' },
    { agentEmail: 'Ewa@biuro.pl' },
    { agentEmail: 'ewa@biuro.pl', agentUid: 'ewa', agentOver: 'me@biuro.pl' },
    'PRZEKAZANIE: Zmieniono opiekuna na Ewa@biuro.pl.',
  ],
  [
    'gives a client whom nobody has to an agent',
    { agentEmail: '' },
    { agentEmail: 'Ewa@biuro.pl' },
    { agentEmail: 'ewa@biuro.pl', agentUid: 'ewa', agentOver: '', status: 'Nowy' },
    'PRZEKAZANIE: Zmieniono opiekuna na Ewa@biuro.pl. Status: NOWY',
  ],
  ['keeps the source against "Ręcznie"', {}, { source: 'Ręcznie' }, {}, `${byHand}Facebook`],
  ['keeps the source against none', {}, { source: '' }, {}, `${byHand}Facebook`],
  ['stores another source', {}, { source: 'TikTok' }, { source: 'TikTok' }, `${byHand}TikTok`],
  ['stores a day', {}, { createdAt: '2025-03-01' }, { createdAt: '2025-03-01T00:00:00.000Z' }, `${byHand}Facebook`],
  ['gives an ownerless lead to the editor', { agentEmail: '' }, {}, { agentEmail: 'me@biuro.pl' }, `${byHand}Facebook`],
])('an edit %s', (_what, stored, edited, changes, historyText) => {
  expect(leadUpdate(editor, { ...lead, ...stored }, edited)).toEqual({
    changes: { ...changes, updatedAt: expect.any(String) },
    historyText,
  })
})
