// What the panel of an office consists of.
import { Handshake, LayoutDashboard, Store, Target, UserPlus, Users } from 'lucide-react'
import type { Icon } from '@/ui/icon'

export type ZakladkaZespolu = 'pulpit' | 'agenci' | 'cele' | 'kandydaci' | 'polecajacy' | 'pula'

export const zakladkiZespolu: readonly { id: ZakladkaZespolu; labelKey: string; icon: Icon }[] = [
  { id: 'pulpit', labelKey: 'sek.ZespolView.zakladkaPulpit', icon: LayoutDashboard },
  { id: 'agenci', labelKey: 'sek.ZespolView.zakladkaAgenci', icon: Users },
  { id: 'cele', labelKey: 'sek.ZespolView.zakladkaCele', icon: Target },
  { id: 'kandydaci', labelKey: 'sek.ZespolView.zakladkaRekrutacja', icon: UserPlus },
  { id: 'polecajacy', labelKey: 'sek.ZespolView.zakladkaPolecajacy', icon: Handshake },
  { id: 'pula', labelKey: 'rozl.tytul', icon: Store },
]

export type ZakladkaKarty = 'wyniki' | 'aktywnosc' | 'cele' | 'portfel' | 'rozmowy' | 'uprawnienia' | 'notatki'
