import { procentZaokraglony, progiBenchmarkow } from './statistics'

export interface SkladnikZdrowia {
  id: 'kontaktowalnosc' | 'konwersja' | 'noShow' | 'pipeline' | 'sprzedaz'
  waga: number
  /** From 0 to 1. */
  ocena: number
}

export interface OcenaZdrowiaBiura {
  /** Out of 100; null when there is nothing to judge. */
  wynik: number | null
  skladniki: SkladnikZdrowia[]
}

interface OfficeFigures {
  /** Answered calls of all, in percent. */
  kontaktowalnosc?: number | null
  spotkaniaOdbyte?: number
  spotkaniaNieodbyte?: number
  sprzedaze?: number
  /** The yearly value of open leads that somebody works on. */
  pipeline?: number
  /** That of the others. */
  uspione?: number
  aktywniKlienci?: number
}

type Step = readonly [limit: number, grade: number]

const { kontaktowalnosc: contact, konwersja: conversion, noShow: missed } = progiBenchmarkow
const contactSteps: Step[] = [
  [contact.dobry, 1],
  [contact.sredni, 0.68],
  [15, 0.32],
]
const conversionSteps: Step[] = [
  [conversion.dobry, 1],
  [conversion.sredni, 0.68],
  [8, 0.32],
]
const missedSteps: Step[] = [
  [missed.dobry, 1],
  [missed.sredni, 0.6],
  [50, 0.25],
]
const awakeSteps: Step[] = [
  [70, 1],
  [50, 0.67],
  [0, 0.2],
]

const gradeFrom = (steps: Step[], value: number) => steps.find(([limit]) => value >= limit)?.[1] ?? 0
const gradeUpTo = (steps: Step[], value: number) => steps.find(([limit]) => value <= limit)?.[1] ?? 0

/** How an office or an agent is doing. What there are no data about is left out of the judgement. */
export function zdrowieBiura({
  kontaktowalnosc = null,
  spotkaniaOdbyte = 0,
  spotkaniaNieodbyte = 0,
  sprzedaze = 0,
  pipeline = 0,
  uspione = 0,
  aktywniKlienci = 0,
}: OfficeFigures): OcenaZdrowiaBiura {
  const skladniki: SkladnikZdrowia[] = []
  const planned = spotkaniaOdbyte + spotkaniaNieodbyte
  const open = pipeline + uspione

  if (kontaktowalnosc !== null) {
    skladniki.push({ id: 'kontaktowalnosc', waga: 25, ocena: gradeFrom(contactSteps, kontaktowalnosc) })
  }
  if (spotkaniaOdbyte > 0) {
    const rate = procentZaokraglony(sprzedaze, spotkaniaOdbyte)
    skladniki.push({ id: 'konwersja', waga: 25, ocena: gradeFrom(conversionSteps, rate) })
  }
  if (planned > 0) {
    const rate = procentZaokraglony(spotkaniaNieodbyte, planned)
    skladniki.push({ id: 'noShow', waga: 20, ocena: gradeUpTo(missedSteps, rate) })
  }
  if (open > 0) {
    skladniki.push({ id: 'pipeline', waga: 15, ocena: gradeFrom(awakeSteps, procentZaokraglony(pipeline, open)) })
  }
  if (aktywniKlienci > 0) {
    const ocena = sprzedaze > 0 ? 1 : spotkaniaOdbyte > 0 ? 0.53 : 0
    skladniki.push({ id: 'sprzedaz', waga: 15, ocena })
  }

  const weight = skladniki.reduce((sum, { waga }) => sum + waga, 0)
  const points = skladniki.reduce((sum, { waga, ocena }) => sum + waga * ocena, 0)
  return { wynik: weight > 0 ? Math.round((points / weight) * 100) : null, skladniki }
}
