// Names and pictures of what listings store in Polish.
import {
  Building2,
  Car,
  Globe,
  HeartPulse,
  House,
  Landmark,
  MessageCircle,
  Phone,
  Shield,
  Tag,
  Users,
  UserPlus,
} from 'lucide-react'
import { translate } from '@/core/texts/text'
import type { Icon } from '@/ui/icon'

const categories = new Map<unknown, [icon: Icon, labelKey: string]>([
  ['Życie', [HeartPulse, 'marketplace.catLife']],
  ['Majątek', [House, 'marketplace.catProperty']],
  ['Firma', [Building2, 'marketplace.catBusiness']],
  ['Kredyt', [Landmark, 'marketplace.catMortgage']],
  ['Grupowe', [Users, 'marketplace.catGroup']],
  ['Komunikacja', [Car, 'marketplace.catMotor']],
])

export function marketCategoryIcon(category: string | undefined): Icon {
  return categories.get(category)?.[0] ?? Shield
}

export function marketCategoryLabel(category: string | undefined): string {
  return translate(categories.get(category)?.[1] ?? 'marketplace.catProtection')
}

const sources = new Map<unknown, [icon: Icon, labelKey: string]>([
  ['Formularz internetowy', [Globe, 'marketplace.srcWebForm']],
  ['Rozmowa telefoniczna', [Phone, 'marketplace.srcPhone']],
  ['Czat na stronie', [MessageCircle, 'marketplace.srcChat']],
  ['Polecenie klienta', [UserPlus, 'marketplace.srcReferral']],
  ['Inne źródło', [Tag, 'marketplace.srcOther']],
])

export const leadSources: readonly string[] = [...sources.keys()].map(String)

export function leadSourceIcon(source: string | undefined): Icon {
  return sources.get(source)?.[0] ?? Tag
}

export function leadSourceLabel(source: string | undefined): string {
  const key = sources.get(source)?.[1]
  return key ? translate(key) : (source ?? '')
}
