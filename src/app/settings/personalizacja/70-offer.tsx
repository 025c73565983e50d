import { isRealOfficeId } from '@/core/people/roles'
import { OfertaBiura } from '@/teams/offer/OfertaBiura'
import { saveOffer } from '@/teams/offer/saveOffer'
import type { BinderProps } from '../../root'

export default function Offer({ root }: BinderProps) {
  const { user, currentOrgData, setAiToast } = root
  const oferta = isRealOfficeId(user.orgId) ? currentOrgData?.ofertaKlienta : user.ofertaKlienta
  return (
    <OfertaBiura
      oferta={oferta}
      email={user.email}
      onSave={(draft) => saveOffer(user, draft)}
      setAiToast={setAiToast}
    />
  )
}
