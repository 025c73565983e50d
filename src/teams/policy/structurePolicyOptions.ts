// The aspects of a structure's policy that are chosen from a fixed list. Null leaves the matter to the offices.
import { Handshake, ShieldCheck, UserRoundPlus, VenetianMask } from 'lucide-react'
import type { Organization, PolitykaStruktury, StructureOffice } from '@/core/records/organization'
import type { Icon } from '@/ui/icon'

/**
 * These names must also be keys of PolitykaStruktury, because the option values below take their
 * type from it.
 */
type Aspect = 'wymagaj2FA' | 'ochronaNazwisk' | 'polecajacy' | 'dodawanieAgentow'

export interface PolePolityki {
  field: Aspect
  icon: Icon
  /**
   * Both text keys are written in full, with their section in front, so they need a translator
   * that is not bound to a section.
   */
  titleKey: string
  textKey: string
  /**
   * The type is the union over all four aspects. The compiler therefore accepts a value under the
   * wrong field, and matching the two is up to whoever edits the list.
   */
  options: readonly { value: PolitykaStruktury[Aspect]; labelKey: string }[]
}

/** An office whose own settings are held against the policy. */
export interface PolicyOffice extends StructureOffice {
  /**
   * Can be null, so check it before comparing any setting.
   */
  org: Organization | null
}

/**
 * Shared by the first three aspects. The fourth writes its own null option, because null has a
 * different label there.
 */
const officeDecides = { value: null, labelKey: 'strukturaUstawienia.decydujeBiuro' }

/**
 * Two-factor login has no false option: a structure can require it or leave it open, but not
 * forbid it.
 */
export const polaPolitykiStruktury: readonly PolePolityki[] = [
  {
    field: 'wymagaj2FA',
    icon: ShieldCheck,
    titleKey: 'strukturaUstawienia.tytul2fa',
    textKey: 'strukturaUstawienia.opis2fa',
    options: [officeDecides, { value: true, labelKey: 'strukturaUstawienia.wymagane' }],
  },
  {
    field: 'ochronaNazwisk',
    icon: VenetianMask,
    titleKey: 'strukturaUstawienia.tytulOchrona',
    textKey: 'strukturaUstawienia.opisOchrona',
    options: [
      officeDecides,
      { value: true, labelKey: 'strukturaUstawienia.wlaczona' },
      { value: false, labelKey: 'strukturaUstawienia.wylaczona' },
    ],
  },
  {
    field: 'polecajacy',
    icon: Handshake,
    titleKey: 'strukturaUstawienia.tytulPolecajacy',
    textKey: 'strukturaUstawienia.opisPolecajacy',
    options: [
      officeDecides,
      { value: 'wszyscy', labelKey: 'strukturaUstawienia.polWszyscy' },
      { value: 'menadzer', labelKey: 'strukturaUstawienia.polMenadzer' },
      { value: 'wylaczone', labelKey: 'strukturaUstawienia.polWylaczone' },
    ],
  },
  {
    field: 'dodawanieAgentow',
    icon: UserRoundPlus,
    titleKey: 'strukturaUstawienia.tytulDodawanie',
    textKey: 'strukturaUstawienia.opisDodawanie',
    options: [
      { value: null, labelKey: 'strukturaUstawienia.dodMenadzer' },
      { value: 'zatwierdza', labelKey: 'strukturaUstawienia.dodZatwierdza' },
      { value: 'dyrektor', labelKey: 'strukturaUstawienia.dodDyrektor' },
    ],
  },
]
