import { agencyLogoUrl } from '@/core/settings'
import { LogoMark } from '@/ui/LogoMark'

/** The product's mark stands in where the installation has no logo of its own. */
export function AgencyLogo({ alt }: { alt: string }) {
  if (!agencyLogoUrl) return <LogoMark size={48} />
  return <img src={agencyLogoUrl} alt={alt} className="h-12 max-w-48 flex-none object-contain" />
}
