import type { WersjaApk } from '@/core/needs/needsDocument'
import { needsAnalysesCollection } from '@/core/database/paths'
import type { Stored } from '@/core/database/documents'
import { callFunction } from '@/platform/callFunction'
import { type Database, readList, where } from '@/platform/database'
import { saveBase64File } from '@/platform/saveFile'

export interface NeedsAnswer {
  ok: boolean
  error: string
  bledy: string[]
  id: string
  wersja: number
  wysylka: { kanal: 'email' | 'papier'; adres: string }
  bladMaila: string
  /** The line broke while the mail was handed over. */
  mayHaveLeft: boolean
  nazwa: string
  pdfBase64: string
  adres: string
}

/** Rejects only without a connection: a refusal is an answer that is not `ok`. */
export async function wywolajAnalizaPotrzeb(body: { akcja: string; [field: string]: unknown }) {
  const { ok, answer } = await callFunction<NeedsAnswer>('analizaPotrzeb', body)
  return { ...answer, ok }
}

/** The error of a refusal; nothing once the file is saved. */
export async function pobierzPdfApk(id: string): Promise<string | undefined> {
  const { ok, error, nazwa, pdfBase64 } = await wywolajAnalizaPotrzeb({ akcja: 'pobierz', id })
  if (!ok || !pdfBase64) return error ?? ''
  saveBase64File(nazwa || 'analiza-potrzeb.pdf', pdfBase64)
}

/** The newest first. */
export async function pobierzWersjeApk(db: Database, leadId: string): Promise<Stored<WersjaApk>[]> {
  const versions = await readList<WersjaApk>(db, [needsAnalysesCollection], [where('leadId', '==', leadId)])
  return versions.toSorted((a, b) => (b.wersja ?? 0) - (a.wersja ?? 0))
}
