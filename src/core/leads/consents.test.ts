import { expect, test } from 'vitest'
import type { ConsentRecord } from '../records/lead'
import { contactAnswer, mayWriteTo, standingConsents, type WritingPurpose } from './consents'

const by = { email: 'anna@kelvo.example' }
const answered = (zgoda: boolean, day: string) => ({ zgodaKontakt: contactAnswer(zgoda, '', by, new Date(day)) })

test.each<[WritingPurpose, boolean, boolean, boolean]>([
  ['matter', true, true, false],
  ['campaign', true, true, false],
  ['wishes', true, false, false],
  ['renewal', true, false, false],
  ['review', true, false, false],
])('for "%s" one may write after a yes: %s, unasked: %s, after a no: %s', (purpose, agreed, unasked, refused) => {
  const clients = [answered(true, '2026-01-01'), {}, answered(false, '2026-01-01')]
  expect(clients.map((lead) => mayWriteTo(lead, purpose))).toEqual([agreed, unasked, refused])
})

const entry = (channel: ConsentRecord['channel'], day: string, allowsWriting?: boolean) =>
  ({ channel, registeredAt: new Date(day).toISOString(), allowsWriting }) as ConsentRecord
const oral = entry('sms_email_ustna', '2026-02-01')
const paper = entry('papier', '2026-01-10', true)
const phone = entry('telefon', '2026-01-05')
const onPage = (leadName: string) => ({ ...entry('web', '2026-01-05'), leadName, registeredBy: 'KELVO' })

test.each([
  ['never asked', {}, [phone], ['telefon']],
  ['agreed on the card alone', answered(true, '2026-02-01'), [phone], ['sms_email_ustna', 'telefon']],
  ['agreed, and it is registered', answered(true, '2026-02-01'), [oral, phone], ['sms_email_ustna', 'telefon']],
  ['agreed before a later call', answered(true, '2026-01-01'), [phone], ['telefon', 'sms_email_ustna']],
  ['withdrew', answered(false, '2026-03-01'), [oral, paper, phone], ['telefon']],
  ['shares his number with his wife', { name: 'Jan Lis' }, [onPage('Ewa Lis'), phone], ['telefon']],
  ['shares a surname such as Adam with her', { name: 'Jan Adam' }, [onPage('Ewa Adam'), phone], ['telefon']],
  ['left his contact himself', { name: 'LIS JAN MARIA' }, [onPage('Jan Lis')], ['web']],
  ['is called by his surname', { name: 'Lis' }, [onPage('Jan Lis')], ['web']],
  ['had another name that day', { name: 'Jan Lis' }, [{ ...phone, leadName: 'Adam Lis' }], ['telefon']],
  ['has left his contact on a page since', answered(false, '2026-01-05'), [paper], ['papier']],
  ['withdrew all he had given', answered(false, '2026-03-01'), [oral], []],
])('of a client who %s stand the right consents', (_what, lead, register, channels) => {
  expect(standingConsents(lead, register).map(({ channel }) => channel)).toEqual(channels)
})
