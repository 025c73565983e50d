import {
  Bandage,
  Building2,
  Car,
  Heart,
  House,
  type LucideIcon,
  PiggyBank,
  Plane,
  Scale,
  Shield,
  Stethoscope,
  Tractor,
  Truck,
  Users,
} from 'lucide-react'
import { isPolicyCategoryId } from '@/core/policies/policyCategories'
import type { PolicyCategoryId } from '@/core/records/policy'

const icons: Record<PolicyCategoryId, LucideIcon> = {
  life: Heart,
  health: Stethoscope,
  accident: Bandage,
  motor: Car,
  property: House,
  travel: Plane,
  liability: Scale,
  business: Building2,
  group: Users,
  transport: Truck,
  agri: Tractor,
  investment: PiggyBank,
  other: Shield,
}

interface Props {
  id: string | null | undefined
  size?: number
  className?: string
}

export function PolicyCategoryIcon({ id, size = 12, className }: Props) {
  const Icon = icons[isPolicyCategoryId(id) ? id : 'other']
  return <Icon size={size} className={className} aria-hidden />
}
