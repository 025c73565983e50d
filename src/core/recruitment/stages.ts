import type { DecyzjaRekrutacji, EtapRekrutacji, Kandydat, WpisKandydata } from '../records/recruitment'
import { translate, translateInto } from '../texts/text'

export type Etap = (typeof etapyRekrutacji)[number]

/** In the order of the board. The closed ones take a candidate off it. */
export const etapyRekrutacji = [
  { id: 'nowy', isOpen: true, key: 'sek.rekrutacja.etap_nowy', tone: 'accent' },
  { id: 'kontakt', isOpen: true, key: 'sek.rekrutacja.etap_kontakt', tone: 'info' },
  { id: 'rozmowa', isOpen: true, key: 'sek.rekrutacja.etap_rozmowa', tone: 'teal' },
  { id: 'decyzja', isOpen: true, key: 'sek.rekrutacja.etap_decyzja', tone: 'warning' },
  { id: 'przyjety', isOpen: true, key: 'sek.rekrutacja.etap_przyjety', tone: 'success' },
  { id: 'odrzucony', isOpen: false, key: 'sek.rekrutacja.etap_odrzucony', tone: 'neutral' },
  { id: 'rezygnacja', isOpen: false, key: 'sek.rekrutacja.etap_rezygnacja', tone: 'neutral' },
] as const satisfies readonly { id: EtapRekrutacji; isOpen: boolean; key: string; tone: string }[]

export const openStages = etapyRekrutacji.filter(({ isOpen }) => isOpen)
export const closedStages = etapyRekrutacji.filter(({ isOpen }) => !isOpen)

export function findStage(id: string | undefined): Etap | undefined {
  return etapyRekrutacji.find((stage) => stage.id === id)
}

/** Whatever the table does not know stands among the new ones. */
export function stageOf({ etap }: Pick<Kandydat, 'etap'>): Etap {
  return findStage(etap) ?? etapyRekrutacji[0]
}

export function nazwaEtapu(stage: Etap | null | undefined): string {
  return stage ? translate(stage.key) : ''
}

/** The fields of a move to another stage. The history is stored in Polish, whatever the language of the screen. */
export function stageChange(
  { etap }: { etap?: string },
  stage: Etap,
  { kto, kiedy, powod }: { kto: string; kiedy: string; powod?: string },
): { fields: { etap: EtapRekrutacji; zaktualizowano: string; decyzja?: DecyzjaRekrutacji }; entry: WpisKandydata } {
  const polish = ({ key }: Etap) => translateInto('pl', key)
  const previous = findStage(etap)
  const before = previous ? polish(previous) : etap || polish(etapyRekrutacji[0])
  const isDecision = stage.id === 'przyjety' || stage.id === 'odrzucony'
  return {
    fields: {
      etap: stage.id,
      zaktualizowano: kiedy,
      ...(isDecision && { decyzja: { jaka: stage.id, kto, kiedy, ...(powod && { powod }) } }),
    },
    entry: { kiedy, kto, co: `Etap: ${before} → ${polish(stage)}${powod ? ` (${powod})` : ''}` },
  }
}
