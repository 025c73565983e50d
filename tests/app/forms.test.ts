// Nobody loses a word: whoever leaves a form that he has typed into is asked, or finds it again. A new form adds a row.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { leadPath, leadsCollection } from '@/core/database/paths'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import type { LeadFields } from '@/core/records/lead'
import { button, field, patiently } from '../support/controls'
import { clientOf, showCard, showList } from '../support/leadScreens'
import { demoPassword, startApp, type TestApp } from '../support/startApp'

let app: TestApp

beforeAll(async () => {
  app = await startApp({ demo: 5 })
  const agent = { uid: await app.uidOf('agent'), email: 'agent@kelvo.example' }
  await app.documents.set(leadPath('ola'), {
    ...clientOf(agent),
    ...{ orgId: 'biuro-lipowa', name: 'Ola Sobol', phone: '601 234 567' },
    lifeProfile: { facts: [{ id: 'syn', type: 'child', group: 'family', label: 'Syn Jan', source: 'manual' }] },
    history: [makeHistoryEntry('note', 'Notatka: Chce ofertę', agent.email)],
  })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

type Step = string | RegExp

async function press(page: Page, ...names: Step[]) {
  for (const name of names) await page.getByRole('tab', { name }).or(button(page, name)).first().click()
}

const onCard =
  (...names: Step[]) =>
  async (page: Page) =>
    press(await showCard(await showList(page), 'Ola Sobol'), ...names)

const inView =
  (id: string, ...names: Step[]) =>
  async (page: Page) => {
    await page.locator(`#${id}`).click()
    await press(page, ...names)
  }

/** Who types into which field, the road to it, and how he leaves. */
test.each<[field: string, person: string, open: (page: Page) => Promise<unknown>, 'Escape' | 'menu' | 'reload']>([
  ['Imię i Nazwisko', 'agent', inView('list', 'Nowy Klient'), 'menu'],
  ['Adres', 'agent', onCard('Edytuj dane klienta'), 'reload'],
  ['Treść wpisu', 'agent', onCard('Edytuj wpis'), 'reload'],
  ['Treść wiadomości', 'agent', onCard('Wyślij SMS'), 'reload'],
  ['Nr Polisy (Opcjonalnie)', 'agent', onCard('Sprzedaż'), 'Escape'],
  ['Co się stało (powiedz albo napisz)', 'agent', onCard(/^Szkody i świadczenia/, 'Zgłoś szkodę'), 'reload'],
  ['Dodaj informację', 'agent', onCard('Edytuj', 'Dodaj informację'), 'menu'],
  ['Telefon', 'agent', inView('portfolio', 'Dodaj'), 'reload'],
  ['Nazwa (nieobowiązkowo)', 'agent', inView('calendar', 'Blokada terminów'), 'Escape'],
  ['Co ma zrobić *', 'agent', inView('office', 'Zleć zadanie'), 'reload'],
  ['Nazwisko', 'agent', inView('polecajacy', 'Dodaj Polecającego'), 'reload'],
  ['O co pytasz', 'assistant', inView('secretariat', 'Sprawa do doradcy'), 'reload'],
  ['Firma (opcjonalnie)', 'assistant', inView('secretariat', 'Nowy klient'), 'Escape'],
])('what stands in "%s" of the %s is not lost', async (label, person, open, leaving) => {
  const page = await app.openAs(person)
  const typed = page.getByRole('textbox', { name: label, exact: true })
  await open(page)
  await typed.fill('Rabarbar')
  if (leaving === 'reload') {
    // The page reloads itself: told to do so right after the first letter, Chromium may not know yet that the page asks.
    const loaded = page.waitForEvent('load')
    const asked = page.waitForEvent('dialog').then((question) => question.accept())
    await Promise.all([asked, loaded, page.evaluate(() => void setTimeout(() => location.reload()))])
    await open(page)
  } else {
    await (leaving === 'menu' ? page.locator('#tasks').click() : page.keyboard.press('Escape'))
    await page
      .getByRole('alertdialog')
      .getByRole('button', { name: /wróć do edycji/i })
      .click()
  }
  await expect.poll(() => typed.inputValue()).toBe('Rabarbar')
})

test.each([
  ['list', 'Nowy Klient', 'Imię i Nazwisko', 'Dodaj klienta', '601 000 111'],
  ['portfolio', 'Dodaj', 'IMIĘ I NAZWISKO', 'ZAPISZ ZMIANY', '601 000 222'],
])('of a new client in two windows of "%s" neither wipes the other', async (view, opener, label, saver, phone) => {
  const first = await app.openAs('agent')
  await inView(view, opener)(first)
  await field(first, label).fill('Jan Rabarbar')
  await field(first, 'Telefon').fill(phone)
  const second = await first.context().newPage()
  await second.goto('/')
  // The list's form opens again by itself.
  if (view === 'portfolio') await inView(view, opener)(second)
  await expect.poll(() => field(second, 'Telefon').inputValue(), patiently).toBe(phone)
  await field(second, label).fill('Ewa Rabarbar')
  await button(second, saver).click()
  await first.getByText('zapisano już w innym oknie').waitFor()
  await button(first, saver).click()
  await button(first, 'Tak, potwierdzam').click()
  const ofAgent = where('agentUid', '==', await app.uidOf('agent'))
  const names = async () =>
    (await app.documents.list<LeadFields>([leadsCollection], [ofAgent])).flatMap((lead) =>
      lead.phone === phone ? lead.name : [],
    )
  await expect.poll(async () => (await names()).toSorted(), patiently).toEqual(['Ewa Rabarbar', 'Jan Rabarbar'])
})

test('what was changed elsewhere since a phone ended the page stays, and he can copy his words', async () => {
  const edit = onCard('Edytuj dane klienta')
  const phone = await app.openAs('agent')
  await edit(phone)
  await field(phone, 'Telefon').fill('601 2')
  await field(phone, 'Adres').fill('Lipowa 1')
  const next = await phone.context().newPage()
  await phone.close({ runBeforeUnload: false })
  await app.documents.update(leadPath('ola'), { phone: '602 000 111' })
  await next.goto('/')
  await edit(next)
  const lost = next.getByRole('dialog', { name: 'Tego nie udało się zapisać' })
  await lost.getByText('601 2', { exact: true }).waitFor()
  await button(lost, 'Zamknij').click()
  expect(await field(next, 'Telefon').inputValue()).toBe('602 000 111')
  expect(await field(next, 'Adres').inputValue()).toBe('Lipowa 1')
})

test.each([
  ['goes when he signs out', false, (second: Page) => button(second, 'Wyloguj się').click()],
  ['outlasts a new password set elsewhere', true, changePassword],
])('what is half-written in one of two windows %s', async (_, stays, leave) => {
  const first = await app.openAs('agent')
  await onCard('Wyślij SMS')(first)
  await field(first, 'Treść wiadomości').fill('Rabarbar')
  const second = await first.context().newPage()
  second.on('dialog', (question) => question.accept())
  await second.goto('/')
  await button(second, 'Wyloguj się').waitFor()
  // The page that ends the session reloads once nothing is left to delete.
  await Promise.all([Promise.any([first, second].map((page) => page.waitForEvent('load'))), leave(second)])
  await first.getByPlaceholder('Adres e-mail').waitFor()
  const kept = await first.evaluate(() => JSON.stringify(localStorage))
  expect(kept.includes('Rabarbar')).toBe(stays)
})

async function changePassword(): Promise<void> {
  const token = await app.accounts.openSession(await app.uidOf('agent'))
  const { ok } = await fetch(`${app.url}/accounts/password/change`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
    body: JSON.stringify({ password: demoPassword }),
  })
  expect(ok).toBe(true)
}
