import { type FormDraft, mergeForm } from '../merging/mergeForm'
import { mergeLines } from '../merging/mergeLines'
import { type DokumentApk, normalizujDokumentApk } from './needsDocument'

const freeTexts = [
  '/sytuacja/opis',
  '/innePotrzeby',
  '/czegoNieChce',
  '/rekomendacja/wylaczenia',
  '/uzasadnienie',
  '/alternatywy',
  '/uwagiKlienta',
]

/**
 * A draft that somebody else has changed meanwhile, with the answers of both. Where both answered the same question the
 * form's answer counts; of a free text the lines of both stay.
 */
export function mergedDraftApk({ opened, edited }: FormDraft<DokumentApk>, stored: unknown): DokumentApk {
  const [before, now] = [opened, stored].map((form) => normalizujDokumentApk(form).dane)
  // A text that is being typed may end with a space, which is no change of anybody else's.
  const theirs = mergeForm({ opened: before, edited: now }, opened).merged
  return mergeForm({ opened, edited }, theirs, ({ before, mine, theirs }, place) =>
    freeTexts.includes(place) ? mergeLines(linesOf(before), linesOf(mine), linesOf(theirs)) : mine,
  ).merged
}

const linesOf = (text: unknown) =>
  String(text ?? '')
    .split('\n')
    .map((line) => line.trimEnd())
    .join('\n')
