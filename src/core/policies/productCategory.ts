import { foldForMatch } from '../texts/foldText'
import type { PolicyCategoryId } from '../records/policy'

/** In this order: "OC w życiu prywatnym" is neither a car's nor a life policy, "Grupowe na życie" is a group's. */
const patterns: [PolicyCategoryId, RegExp][] = [
  ['transport', /\b(?:ocp|ocs|cmr|cargo|flot|fleet)|przewoz|transport|carrier|spedy/],
  ['agri', /\brol(?:n|ni)|gospodarstw|upraw|ciagnik|\bfarm|\bcrop/],
  ['group', /grupow|\bgroup/],
  ['motor', /komunik|samoch|pojazd|\bauto|casco|motocykl|\bmoto|\bcar\b|vehicle|zielona karta/],
  ['travel', /podroz|turyst|travel|\btrip|za granic|zagranic|wojaz/],
  [
    'liability',
    /\boc (?:zawod|w zyciu|prywat|lekarz|dzialaln|ogoln|najem)|odpowiedzialnosc cywiln|liability|indemnity/,
  ],
  ['motor', /\b(?:oc|ac|ocac)\b|assistance/],
  ['business', /\bfirm|biznes|przedsieb|business|compan|commercial/],
  ['property', /\bdom|mieszkan|nieruchom|budyn|\bmieni|\bhome|house|apartment|property|\bflat\b|\blokal/],
  ['investment', /inwest|emeryt|\bik(?:e|ze)\b|oszczed|posag|\bufk\b|invest|pension|saving/],
  ['accident', /\bnnw\b|wypadk|accident/],
  ['health', /zdrow|medyc|szpital|leczen|health|medical|hospital/],
  ['life', /\bzyci|\blife\b|smierc|posmiert/],
]

/** The kind of policy that a product's name tells of. */
export function categoryOfProduct(name: string | undefined): PolicyCategoryId {
  const words = foldForMatch(name)
  return patterns.find(([, pattern]) => pattern.test(words))?.[0] ?? 'other'
}
