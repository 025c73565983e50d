import type { ClaimDeadlineKind } from '../records/claim'
import { slowoRodzaju } from './claimWording'

interface DeadlineWording {
  labelKey: string
  /** What happens when it is missed. */
  consequenceKey: string
  legalBasisKey: string
}

const deadlineWording: Readonly<Record<ClaimDeadlineKind, DeadlineWording>> = {
  zgloszenie_tu: {
    labelKey: 'szkody.termin.zgloszenie_tu',
    consequenceKey: 'szkody.termin.zgloszenie_tuSkutek',
    legalBasisKey: 'szkody.termin.zgloszenie_tuPodstawa',
  },
  informacja_tu: {
    labelKey: 'szkody.termin.informacja_tu',
    consequenceKey: 'szkody.termin.informacja_tuSkutek',
    legalBasisKey: 'szkody.termin.informacja_tuPodstawa',
  },
  wyplata_30: {
    labelKey: 'szkody.termin.wyplata_30',
    consequenceKey: 'szkody.termin.wyplata_30Skutek',
    legalBasisKey: 'szkody.termin.wyplata_30Podstawa',
  },
  wyplata_po_wyjasnieniu: {
    labelKey: 'szkody.termin.wyplata_po_wyjasnieniu',
    consequenceKey: 'szkody.termin.wyplata_po_wyjasnieniuSkutek',
    legalBasisKey: 'szkody.termin.wyplata_po_wyjasnieniuPodstawa',
  },
  bezsporna_30: {
    labelKey: 'szkody.termin.bezsporna_30',
    consequenceKey: 'szkody.termin.bezsporna_30Skutek',
    legalBasisKey: 'szkody.termin.bezsporna_30Podstawa',
  },
  oc_90: {
    labelKey: 'szkody.termin.oc_90',
    consequenceKey: 'szkody.termin.oc_90Skutek',
    legalBasisKey: 'szkody.termin.oc_90Podstawa',
  },
  reklamacja_30: {
    labelKey: 'szkody.termin.reklamacja_30',
    consequenceKey: 'szkody.termin.reklamacja_30Skutek',
    legalBasisKey: 'szkody.termin.reklamacja_30Podstawa',
  },
  przedawnienie: {
    labelKey: 'szkody.termin.przedawnienie',
    consequenceKey: 'szkody.termin.przedawnienieSkutek',
    legalBasisKey: 'szkody.termin.przedawnieniePodstawa',
  },
}

export function etykietaTerminu(deadline: ClaimDeadlineKind, kind: string | null | undefined): string {
  return deadline === 'zgloszenie_tu' ? slowoRodzaju('terminZgloszenia', kind) : deadlineWording[deadline].labelKey
}

export function skutekTerminu(deadline: ClaimDeadlineKind): string {
  return deadlineWording[deadline].consequenceKey
}

/** The act on compulsory insurance, which the full texts name too, is only about motor claims. */
const civilCodeAlone: Partial<Record<ClaimDeadlineKind, string>> = {
  wyplata_30: 'szkody.termin.wyplata_30PodstawaKC',
  wyplata_po_wyjasnieniu: 'szkody.termin.wyplata_po_wyjasnieniuPodstawaKC',
}

export function podstawaTerminu(deadline: ClaimDeadlineKind, kind: string | null | undefined): string {
  const short = kind === 'komunikacja' ? undefined : civilCodeAlone[deadline]
  return short ?? deadlineWording[deadline].legalBasisKey
}
