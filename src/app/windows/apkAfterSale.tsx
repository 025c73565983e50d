import { PytanieApkPoSprzedazy } from '@/needs/compliance/PytanieApkPoSprzedazy'
import type { BinderProps } from '../root'

export default function ApkAfterSale({ root }: BinderProps) {
  const { apkPoSprzedazy, setApkPoSprzedazy, setNeedsLead, apkUst, user } = root
  if (!apkPoSprzedazy) return null
  return (
    <PytanieApkPoSprzedazy
      lead={apkPoSprzedazy}
      ust={apkUst}
      user={user}
      onPrzygotuj={setNeedsLead}
      onClose={() => setApkPoSprzedazy(null)}
    />
  )
}
