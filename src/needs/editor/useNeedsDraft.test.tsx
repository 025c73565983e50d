import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { changesEntry } from '@/core/leads/changesEntry'
import type { Stored } from '@/core/database/documents'
import { mergedDraftApk } from '@/core/needs/mergedDraftApk'
import { type DokumentApk, nowyDokumentApk, type WersjaApk } from '@/core/needs/needsDocument'
import type { Lead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import { listenDocument, readDocument, updateDocument } from '@/platform/database'
import { draftApkFromNotes } from '@/voice/draftApkFromNotes'
import { useNeedsDraft } from './useNeedsDraft'

vi.mock('@/platform/database', () => ({
  db: {},
  listenDocument: vi.fn(() => () => {}),
  readDocument: vi.fn(),
  updateDocument: vi.fn(),
}))
vi.mock('@/voice/draftApkFromNotes', () => ({ draftApkFromNotes: vi.fn() }))

const lead = { id: 'ola', name: 'Ola Nowak', needs: 'Chce ubezpieczyć mieszkanie w Poznaniu' } as Lead
const form = { ...nowyDokumentApk(lead, null), ryzyka: ['majatek.mury'], uwagiKlienta: 'Wpisane ręcznie' }
const withDraft = { ...lead, analizaSzkic: { form, zapisano: '2026-05-04T10:00:00.000Z' } }
const fromNotes = {
  ryzyka: ['majatek.kradziez'],
  dowody: { 'majatek.kradziez': 'Chce ubezpieczyć mieszkanie' },
}

const anna = { uid: 'anna', email: 'anna@biuro.pl' } as SessionUser
const open = (requestConfirm = vi.fn(), poprzednia: Stored<WersjaApk> | null = null, user = anna) =>
  renderHook(() => useNeedsDraft({ lead, poprzednia, user, requestConfirm }))
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(updateDocument).mockReset().mockResolvedValue()
  vi.mocked(readDocument).mockReset().mockResolvedValue(withDraft)
  vi.mocked(draftApkFromNotes)
    .mockReset()
    .mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(fromNotes), 8000)))
})
afterEach(() => vi.useRealTimers())

test('a stored draft is opened as it is, and nothing is written', async () => {
  const { result } = open()
  await pass(20_000)
  expect(result.current).toMatchObject({ phase: 'wczytany', form: { uwagiKlienta: 'Wpisane ręcznie' } })
  expect(draftApkFromNotes).not.toHaveBeenCalled()
  expect(updateDocument).not.toHaveBeenCalled()
})

test('a stored draft takes over the name that was put right on the card since', async () => {
  const entry = { ...changesEntry(lead, { name: 'Ola Nowak-Lis' }, 'anna')!, date: '2026-05-05T10:00:00.000Z' }
  const card: Lead = { ...withDraft, name: 'Ola Nowak-Lis', history: [entry] }
  vi.mocked(readDocument).mockResolvedValue(card)
  const { result } = open()
  await pass(1000)
  await pass(3000)
  const renamed = { uwagiKlienta: 'Wpisane ręcznie', klient: { imieNazwisko: 'Ola Nowak-Lis' } }
  expect(result.current.form).toMatchObject(renamed)
  // Else it would have the old one again when it is opened next.
  const analizaSzkic = expect.objectContaining({ form: expect.objectContaining(renamed) })
  expect(updateDocument).toHaveBeenCalledExactlyOnceWith({}, expect.anything(), { analizaSzkic })
})

test('a draft that a colleague began keeps its answers, and the agent is whoever has opened it', async () => {
  const piotr = { imieNazwisko: 'Piotr', numerRpu: '11200201/A', status: 'wylaczny', towarzystwa: 'Warta' } as const
  const begun = (autor: string, zProfilu?: object) => ({
    ...withDraft,
    analizaSzkic: { form: { ...form, agent: piotr }, autor, zProfilu },
  })
  vi.mocked(readDocument).mockResolvedValue(begun('piotr@biuro.pl'))
  const { result, unmount } = open()
  await pass(1000)
  const none = { imieNazwisko: '', numerRpu: '', status: '', towarzystwa: '' }
  expect(result.current.form).toMatchObject({ uwagiKlienta: 'Wpisane ręcznie', agent: none })
  unmount()
  vi.mocked(readDocument).mockResolvedValue(begun('anna@biuro.pl'))
  const { result: own, unmount: close } = open()
  await pass(1000)
  expect(own.current.form?.agent).toEqual(piotr)
  close()
  // What he had not typed himself follows his profile, which has changed since.
  vi.mocked(readDocument).mockResolvedValue(begun('anna@biuro.pl', { ...piotr, towarzystwa: 'PZU' }))
  const { result: later } = open()
  await pass(1000)
  expect(later.current.form?.agent).toEqual({ ...none, towarzystwa: 'Warta' })
})

const before = { imieNazwisko: 'Anna', numerRpu: '11200201/A', status: 'wylaczny', towarzystwa: 'Warta' } as const

test.each([
  ['this', before],
  ['an earlier', undefined],
])('insurers that were put right since don’t come back from a draft of %s version', async (_which, zProfilu) => {
  const stored = { ...form, agent: before }
  const card = { ...withDraft, analizaSzkic: { form: stored, autor: anna.email, zProfilu } }
  vi.mocked(readDocument).mockResolvedValue(card)
  const idd = { ...before, towarzystwa: 'PZU, Wiener' }
  const { result } = open(undefined, null, { ...anna, idd })
  await pass(1000)
  expect(result.current.form?.agent).toEqual(idd)
  act(() => result.current.change((old) => ({ ...old, innePotrzeby: 'Żaglówka' })))
  await pass(3000)
  const written = vi.mocked(updateDocument).mock.lastCall![2] as { analizaSzkic: Record<'over' | 'form', DokumentApk> }
  const { over: opened, form: edited } = written.analizaSzkic
  expect(mergedDraftApk({ opened, edited }, stored).agent).toEqual(idd)
})

test('a draft that came after a colleague had approved a version is offered to whoever corrects that', async () => {
  const approved = { id: 'v1', wersja: 1, dane: { ...form, uwagiKlienta: 'Zatwierdzone' } } as Stored<WersjaApk>
  for (const [answer, uwagiKlienta] of [
    [1, 'Wpisane ręcznie'],
    [3, 'Zatwierdzone'],
  ] as const) {
    const { result } = open(
      vi.fn((...asked) => asked[answer]()),
      approved,
    )
    await pass(1000)
    expect(result.current).toMatchObject({ phase: 'poprawka', form: { uwagiKlienta } })
  }
  expect(updateDocument).not.toHaveBeenCalled()
})

test('a stored draft that can be read only later is not touched by the draft from the notes', async () => {
  vi.mocked(readDocument).mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new Error('offline'))
  const { result } = open()
  await pass(1000)
  expect(result.current.phase).toBe('robie')
  await pass(20_000)
  expect(result.current).toMatchObject({ phase: 'wczytany', form: { ryzyka: ['majatek.mury'] } })
  expect(updateDocument).not.toHaveBeenCalled()
})

test('without a connection what is typed is kept, with the form that it was typed into', async () => {
  vi.mocked(readDocument).mockRejectedValue(new Error('offline'))
  vi.mocked(draftApkFromNotes).mockRejectedValue(new Error('offline'))
  const { result, unmount } = open()
  await pass(1000)
  expect(updateDocument).not.toHaveBeenCalled()
  act(() => result.current.change((old) => ({ ...old, uwagiKlienta: 'Z pociągu' })))
  unmount()
  const [over, written] = ['', 'Z pociągu'].map((uwagiKlienta) => expect.objectContaining({ uwagiKlienta }))
  expect(updateDocument).toHaveBeenCalledExactlyOnceWith({}, expect.anything(), {
    analizaSzkic: expect.objectContaining({ form: written, over }),
  })
})

test('what is typed while the notes are being read is kept nowhere yet, and closing must ask', async () => {
  vi.mocked(readDocument).mockResolvedValue(lead)
  const { result } = open()
  await pass(1000)
  act(() => result.current.change((old) => ({ ...old, uwagiKlienta: 'Woli rano' })))
  expect(result.current).toMatchObject({ phase: 'robie', isUnsaved: true })
  await pass(20_000)
  expect(result.current).toMatchObject({ phase: 'gotowy', isUnsaved: false, form: { uwagiKlienta: 'Woli rano' } })
})

test('the last change is written when the window closes', async () => {
  const { result, unmount } = open()
  await pass(1000)
  act(() => result.current.change((old) => ({ ...old, uwagiKlienta: 'Zmienione' })))
  unmount()
  expect(updateDocument).toHaveBeenCalledExactlyOnceWith({}, expect.anything(), {
    analizaSzkic: expect.objectContaining({ form: expect.objectContaining({ uwagiKlienta: 'Zmienione' }) }),
  })
})

test('what was typed and taken back is not written when the window closes', async () => {
  const { result, unmount } = open()
  await pass(1000)
  for (const uwagiKlienta of ['Zmienione', 'Wpisane ręcznie'])
    act(() => result.current.change((old) => ({ ...old, uwagiKlienta })))
  unmount()
  expect(updateDocument).not.toHaveBeenCalled()
})

test('prepared anew, the stored draft stays until the new one is there', async () => {
  const { result } = open()
  await pass(1000)
  vi.mocked(draftApkFromNotes)
    .mockRejectedValueOnce(new Error('refused'))
    .mockResolvedValueOnce({ ryzyka: [], sytuacja: {} })
  for (const _ of ['refused', 'found nothing']) {
    await act(() => result.current.startAnew())
    await pass(5000)
    expect(result.current).toMatchObject({ phase: 'blad', form: { uwagiKlienta: 'Wpisane ręcznie' } })
  }
  expect(updateDocument).not.toHaveBeenCalled()

  act(() => void result.current.startAnew())
  act(() => result.current.change((old) => ({ ...old, czegoNieChce: 'Assistance' })))
  await pass(20_000)
  const anew = { uwagiKlienta: '', ryzyka: ['majatek.kradziez'], czegoNieChce: 'Assistance' }
  expect(result.current).toMatchObject({ phase: 'gotowy', form: anew })
})

test('what another device has written since joins what is being changed here', async () => {
  const { result } = open()
  await pass(1000)
  const offer = form.rekomendacja
  act(() => result.current.change((old) => ({ ...old, rekomendacja: { ...offer, produkt: 'Dom Plus' } })))

  const elsewhere = { ...form, ryzyka: ['majatek.kradziez'], rekomendacja: { ...offer, suma: '500 000 zł' } }
  const record = { ...withDraft, analizaSzkic: { form: elsewhere, zapisano: '2026-05-04T11:00:00.000Z' } }
  act(() => vi.mocked(listenDocument).mock.lastCall![2]({ record, fromCache: false, hasPendingWrites: false }))
  await pass(3000)
  const both = { ryzyka: ['majatek.kradziez'], rekomendacja: { ...offer, produkt: 'Dom Plus', suma: '500 000 zł' } }
  expect(result.current.form).toMatchObject(both)
  expect(updateDocument).toHaveBeenCalledExactlyOnceWith({}, expect.anything(), {
    analizaSzkic: expect.objectContaining({ form: expect.objectContaining(both) }),
  })
})
