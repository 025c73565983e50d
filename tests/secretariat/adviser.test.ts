import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { leadPath, officeTasksCollection, secretariatRequestsCollection } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import type { OfficeTask, SecretariatRequest } from '@/core/records/secretariat'
import { newSecretariatRequest } from '@/core/newSecretariatRequest'
import { addDelegation } from '../support/addDelegation'
import { phone } from '../support/browser'
import { button, field, patiently } from '../support/controls'
import { startApp, type TestApp } from '../support/startApp'

const scope = { calendar: true, notes: true, clients: true, finance: false }

let app: TestApp
beforeAll(async () => {
  app = await startApp()
})
afterEach(() => app.closePages())
afterAll(() => app.close())

async function office(name: string) {
  const adviser = await app.addPerson(`${name}-doradca`, { name: 'Tomasz Doradca' })
  const ala = await app.addPerson(`${name}-ala`, { name: 'Ala Pomoc' })
  const ewa = await app.addPerson(`${name}-ewa`, { name: 'Ewa Pomoc' })
  await Promise.all([ala, ewa].map((assistant) => addDelegation(app, adviser, assistant, scope)))
  return { adviser, ala, ewa }
}

test('an urgent request reaches the adviser on any screen, and his word moves the meeting', async () => {
  const { adviser, ala } = await office('termin')
  await app.documents.set(leadPath('nowak'), {
    name: 'Jan Nowak',
    status: 'Oddzwonienie',
    agentUid: adviser.uid,
    agentEmail: adviser.email,
    orgId: 'biuro',
    createdAt: new Date().toISOString(),
    meetings: [{ id: 'spotkanie', date: '2026-03-02', time: '10:00', topic: 'Spotkanie', confirmed: true }],
  })
  const page = await app.openAs(adviser)
  const assistantPage = await app.openAs(ala, phone)
  await page.locator('#calendar').click()

  const request = newSecretariatRequest({
    orgId: 'biuro',
    bossUid: adviser.uid,
    bossEmail: adviser.email,
    assistantUid: ala.uid,
    assistantEmail: ala.email,
    assistantName: 'Ala Pomoc',
    leadId: 'nowak',
    leadName: 'Jan Nowak',
    question: 'Klient prosi o czwartek',
    kind: 'reschedule',
    urgency: 'urgent',
    meetingId: 'spotkanie',
    proposal: { date: '2026-03-05', time: '12:00' },
  })
  await app.documents.set([secretariatRequestsCollection, 'prosba'], request)

  const bar = page.getByRole('region', { name: 'Pilne' })
  await bar.getByText('Klient prosi o czwartek').waitFor()
  const stored = () => app.documents.find<SecretariatRequest>([secretariatRequestsCollection, 'prosba'])
  await expect.poll(async () => (await stored())?.seenAt, patiently).toBeTruthy()
  await button(bar, 'Zgoda').click()
  await bar.waitFor({ state: 'detached' })

  expect((await app.documents.find<LeadFields>(leadPath('nowak')))?.meetings).toMatchObject([
    { id: 'spotkanie', date: '2026-03-05', time: '12:00', confirmed: false },
  ])
  const answer = assistantPage.getByRole('region', { name: 'Zgoda' })
  await answer.getByText('Klient prosi o czwartek').waitFor()
  await button(answer, 'Wiem').click()
  await answer.waitFor({ state: 'detached' })
})

test('a task for the whole secretariat reaches both assistants', async () => {
  const { adviser, ala, ewa } = await office('zlecenie')
  const page = await app.openAs(adviser)
  await button(page, 'Zleć zadanie').click()
  const form = page.getByRole('dialog')
  await button(form, 'Zleć').click()
  await form.getByText('Napisz, co ma zrobić.').waitFor()
  await field(form, 'Co ma zrobić *').fill('Zamówić papier')
  await button(form, 'Zleć').click()
  await page.getByRole('listitem', { name: 'Zamówić papier' }).getByText('dla całego sekretariatu').waitFor()

  for (const assistant of [ala, ewa]) {
    const bar = (await app.openAs(assistant)).getByRole('region', { name: 'Nowe zlecenie' })
    await bar.getByText('Zamówić papier').waitFor()
  }
  const [task] = await app.documents.list<OfficeTask>([officeTasksCollection], [])
  expect(task).toMatchObject({ assistantUid: null, status: 'open', bossUid: adviser.uid })
})
