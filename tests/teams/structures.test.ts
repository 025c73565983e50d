import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import {
  directorViewsCollection,
  goalsCollection,
  idCeluBiura,
  leadPath,
  organizationPath,
} from '@/core/database/paths'
import type { CelSprzedazy } from '@/core/records/goal'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { kluczMiesiaca } from '@/core/time/periods'
import { button, choose, field, patiently } from '../support/controls'
import { mailedLink, mainMenu, openSecuritySettings, sendPassword } from '../support/frontDoor'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
const password = 'Nowe-haslo-77!'

beforeAll(async () => {
  app = await startApp()
  const offices = { centrala: 'Biuro Centrala', polna: 'Biuro Polna' }
  for (const [orgId, name] of Object.entries(offices)) {
    await app.documents.set(organizationPath(orgId), { id: orgId, name, status: 'active' })
  }
  const people: Record<string, Partial<UserProfile>> = {
    owner: { role: 'Administrator Systemu', orgId: 'kelvo-main' },
    dyrektor: { role: 'Manager Zespołu', orgId: 'centrala' },
    menadzer: { role: 'Manager Zespołu', orgId: 'polna' },
    agent: { orgId: 'polna' },
  }
  for (const [name, profile] of Object.entries(people)) await app.addPerson(name, { demoSeeded: true, ...profile })

  const client = (id: string, fields: LeadFields) =>
    app.documents.set(leadPath(id), {
      agentEmail: 'agent@kelvo.example',
      orgId: 'polna',
      createdAt: new Date().toISOString(),
      history: [{ id: 'h', type: 'note', date: new Date().toISOString(), content: 'Choruje na serce' }],
      ...fields,
    })
  await client('otwarty', { name: 'Zenobia Tajemnicza', phone: '601777888', status: 'Kontakt' })
  await client('sprzedany', { name: 'Jan Jawny', phone: '602111222', status: 'Polisa sprzedana' })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

async function openStructure(tab: string): Promise<Page> {
  const page = await app.openAs('dyrektor')
  await mainMenu(page).locator('#struktura').click()
  await page.getByRole('tab', { name: tab }).click()
  return page
}

/** Long lists come as streams, which the browser's own tools do not keep. */
function noteAnswers(): void {
  const ask = window.fetch
  const { noteAnswer } = window as unknown as { noteAnswer: (text: string) => void }
  window.fetch = async (...request) => {
    const response = await ask(...request)
    void response.clone().text().then(noteAnswer)
    return response
  }
}

test('the owner makes a structure; what its director imposes reaches an agent who is at work', async () => {
  const owner = await app.openAs('owner')
  await mainMenu(owner).locator('#super_admin_dashboard').click()
  await owner.getByRole('tab', { name: 'Struktury' }).click()
  await field(owner, 'Nazwa nowej struktury').fill('Zachód')
  await button(owner, 'Utwórz strukturę').click()
  await choose(owner, 'Wybierz biuro', 'Biuro Polna')
  await button(owner, 'Dodaj biuro').click()
  await owner.getByText('Konta: 2').waitFor()
  await choose(owner, 'Osoba albo jej e-mail', 'dyrektor')
  await button(owner, 'Ustaw dyrektora').click()
  await owner.getByText('biuro dyrektora').waitFor()

  const agent = await app.openAs('agent')
  await mainMenu(agent).getByText('Ustawienia i pomoc').click()
  await mainMenu(agent).getByRole('button', { name: 'Ustawienia', exact: true }).click()
  const kinds = agent.getByRole('group', { name: 'Co sprzedajesz' })
  expect(await kinds.getByRole('button', { name: 'Rolne' }).isEnabled()).toBe(true)

  const director = await openStructure('Ustawienia')
  await director.getByRole('button', { name: 'Rolne' }).click()
  await director.getByRole('radio', { name: 'Menadżer dodaje, Ty zatwierdzasz' }).check()
  await button(director, 'Zapisz dla wszystkich biur').click()
  await director.getByText('Zapisano. Biura przejmą ustawienia').waitFor()

  await agent.getByText('To ustawienie ustalił dyrektor struktury Zachód').waitFor()
  expect(await kinds.getByRole('button', { name: 'Rolne', pressed: true }).isDisabled()).toBe(true)
})

test("a director sees an office's goal as its manager sets it, and his own with the rate saved beside it", async () => {
  const page = await openStructure('Cele i prowizje')
  const goal = field(page, 'Cel biura Biuro Polna')
  await goal.waitFor()
  const miesiac = kluczMiesiaca()
  const set: CelSprzedazy = {
    ...{ orgId: 'polna', typ: 'biuro', agentUid: null, miesiac, skladka: 5000 },
    ...{ ustawil: await app.uidOf('menadzer'), zaktualizowano: new Date().toISOString() },
  }
  await app.documents.set([goalsCollection, idCeluBiura('polna', miesiac)], set)
  await expect.poll(() => goal.inputValue(), patiently).toBe('5000')

  await goal.fill('6000')
  await field(page, 'Stawka prowizji Biuro Polna').fill('12')
  await button(page.getByRole('row', { name: /Biuro Polna/ }), 'Zapisz').click()
  await page.getByText('Zapisano').waitFor()
  expect(await goal.inputValue()).toBe('6000')
})

test('a rate typed for an office is asked about before it is left, and no more once it is saved', async () => {
  const page = await openStructure('Biura')
  const [question, backToEditing] = [
    page.getByText(/Jeśli wyjdziesz, przepadną/),
    page.getByRole('button', { name: /wróć do edycji/i }),
  ]
  await page.getByRole('row', { name: /Biuro Polna/ }).click()
  await page.getByRole('tab', { name: 'Agenci' }).click()
  await page.getByRole('button', { name: /stawk/i }).click()
  await field(page, 'Stawka prowizji biura w procentach').fill('17,5')
  for (const way of [
    button(page, 'Wróć do struktury'),
    page.getByRole('tab', { name: 'Klienci' }),
    mainMenu(page).locator('#list'),
  ]) {
    await way.click()
    await question.waitFor()
    await backToEditing.click()
  }

  await field(page, 'Stawka prowizji biura w procentach').press('Enter')
  await page.getByRole('button', { name: /17[,.]5/ }).waitFor()
  await button(page, 'Wróć do struktury').click()
  await page.getByRole('tab', { name: 'Cele i prowizje' }).waitFor()
})

test('a manager proposes an agent, the director approves him, and he signs in from his invitation', async () => {
  const manager = await app.openAs('menadzer')
  await mainMenu(manager).locator('#user_management').click()
  await manager.getByLabel('Imię').fill('Iga')
  await manager.getByLabel('Nazwisko').fill('Nowa')
  await manager.getByLabel('E-mail (login)').fill('iga@kelvo.example')
  await manager.getByLabel('Telefon').fill('600 100 300')
  await button(manager, 'Wyślij do zatwierdzenia').click()
  await manager.getByText('Czeka na dyrektora').waitFor()

  const director = await openStructure('Konta')
  await director.getByText('Biuro Biuro Polna, zgłosił(a) menadzer').waitFor()
  await button(director, 'Zatwierdź').click()
  await director.getByText('Iga Nowa dostał(a) e-mail').waitFor()

  const page = await app.open()
  await page.goto(await mailedLink(app, 'iga@kelvo.example'))
  await page.getByLabel('Nowe hasło').fill(password)
  await page.getByLabel('Powtórz hasło').fill(password)
  await page.keyboard.press('Enter')
  await page.getByRole('link', { name: /logowania/ }).click()
  await sendPassword(page, 'iga@kelvo.example', password)
  await mainMenu(page).waitFor()
})

test("of protected clients a director's browser gets only the short copy, and the office sees whom he opened", async () => {
  const received: string[] = []
  const page = await app.openAs('dyrektor', undefined, {
    async prepare(opened) {
      await opened.exposeFunction('noteAnswer', (text: string) => received.push(text))
      await opened.addInitScript(noteAnswers)
      opened.on('websocket', (socket) => socket.on('framereceived', ({ payload }) => received.push(String(payload))))
    },
  })
  await mainMenu(page).locator('#struktura').click()
  await page.getByRole('row', { name: /Biuro Polna/ }).click()
  await page.getByRole('tab', { name: 'Klienci' }).click()
  await page.getByText('Jan Jawny').waitFor()
  await page.getByText('Zenobia', { exact: true }).click()
  const card = page.getByRole('dialog')
  await card.getByText('Wpisów w historii: 1').waitFor()
  await card.getByText('Pełne dane tego klienta będą widoczne po sprzedaży polisy.').waitFor()

  await expect.poll(() => received.join('\n'), patiently).toContain('602111222')
  for (const secret of ['Tajemnicza', '601777888']) expect(received.join('\n')).not.toContain(secret)
  await expect
    .poll(() => app.documents.list([directorViewsCollection]), patiently)
    .toMatchObject([{ orgId: 'polna', leadId: 'otwarty', dyrektorEmail: 'dyrektor@kelvo.example' }])

  const manager = await app.openAs('menadzer')
  await openSecuritySettings(manager)
  await manager.getByText('Ostatnie wejścia dyrektora').waitFor()
  await manager.getByRole('main').getByText('dyrektor@kelvo.example').first().waitFor()
})
