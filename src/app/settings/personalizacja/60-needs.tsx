import { UstawieniaApkPanel } from '@/needs/compliance/UstawieniaApkPanel'
import type { BinderProps } from '../../root'

export default function Needs({ root }: BinderProps) {
  const { user, apkUst, currentOrgData, profileState } = root
  const isLoaded = apkUst.zrodlo === 'biuro' ? currentOrgData !== null : profileState === 'found'
  return <UstawieniaApkPanel user={user} ust={apkUst} isLoaded={isLoaded} />
}
