import { translate } from '@/core/texts/text'
import type { Tone } from '@/ui/tones'
import { kpiTargets, liczbaPl, type ReportFigures } from './reportFigures'

export interface ActionPlanItem {
  priority: 1 | 2
  tone: Tone
  title: string
  action: string
}

export interface ActionPlan {
  items: ActionPlanItem[]
  /** Nothing that costs money or meetings right now. */
  isCalm: boolean
}

/** What to do next, as the period's figures suggest it. */
export function actionPlan(figures: ReportFigures, goal: number): ActionPlan {
  const { stats, callStats, conversion, forecast } = figures
  const { hibernatedPremium, meetingsHeld, meetingsFailed, avgSalesCycleDays, totalPremium } = stats
  const items: ActionPlanItem[] = []
  const add = (priority: 1 | 2, tone: Tone, title: string, action: string) =>
    items.push({ priority, tone, title, action })

  if (hibernatedPremium > 5000) {
    add(
      1,
      'info',
      translate('sek.ReportsView.planOdgrzejTytul', { kwota: liczbaPl(hibernatedPremium) }),
      translate('sek.ReportsView.planOdgrzejAkcja'),
    )
  }
  if (callStats && callStats.kontaktowalnosc < 35) {
    const [best] = callStats.bestWindows
    const { kontaktowalnosc: k } = callStats
    add(
      1,
      'danger',
      translate('sek.ReportsView.planKontaktTytul', { k, cel: kpiTargets.kontaktowalnosc.good }),
      best
        ? translate('sek.ReportsView.planKontaktAkcjaOkno', {
            dzien: best.day,
            od: best.hour,
            doGodz: best.hour + 1,
            odbior: best.rate,
          })
        : translate('sek.ReportsView.planKontaktAkcja'),
    )
  }
  if (conversion < 15 && meetingsHeld > 2) {
    add(
      1,
      'warning',
      translate('sek.ReportsView.planKonwersjaTytul', { k: conversion, cel: kpiTargets.konwersja.good }),
      translate('sek.ReportsView.planKonwersjaAkcja'),
    )
  }
  if (meetingsFailed > meetingsHeld && meetingsFailed > 2) {
    add(
      2,
      'warning',
      translate('sek.ReportsView.planAnulowaneTytul', { anulowane: meetingsFailed, odbyte: meetingsHeld }),
      translate('sek.ReportsView.planAnulowaneAkcja'),
    )
  }
  const isCalm = items.length === 0
  if (avgSalesCycleDays !== null && avgSalesCycleDays > 21) {
    const cel = kpiTargets.saleCycle.good
    add(
      2,
      'accent',
      translate('sek.ReportsView.planCyklTytul', { dni: avgSalesCycleDays, cel }),
      translate('sek.ReportsView.planCyklAkcja', { cel }),
    )
  }
  if (forecast.applies && goal > 0 && totalPremium > 0 && forecast.projectedEOM < goal) {
    const gap = goal - totalPremium
    add(
      1,
      'accent',
      translate('sek.ReportsView.planPrognozaTytul', {
        prognoza: liczbaPl(forecast.projectedEOM),
        cel: liczbaPl(goal),
        luka: liczbaPl(gap),
      }),
      translate('sek.ReportsView.planPrognozaAkcja', {
        kwota: liczbaPl(Math.ceil(gap / Math.max(1, forecast.workDaysLeft))),
        dni: forecast.workDaysLeft,
      }),
    )
  }
  return { items, isCalm }
}
