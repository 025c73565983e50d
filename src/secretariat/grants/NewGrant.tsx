import { Search } from 'lucide-react'
import { useState } from 'react'
import { defaultDelegationScope, delegationScopeKeys } from '@/core/people/delegationRules'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, usersCollection } from '@/core/database/paths'
import { peopleToChoose } from '@/core/people/people'
import type { DelegationScope } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { errorMessage } from '@/core/texts/userError'
import { db, readList, where } from '@/platform/database'
import type { DelegationParty } from '../delegations'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { scopeTexts } from './scopeTexts'

interface Props {
  ownEmail: string
  orgId: string
  /** Says whether the access was granted. */
  onGrant: (assistant: DelegationParty, scope: DelegationScope) => Promise<boolean>
}

interface SearchOutcome {
  colleague?: DelegationParty
  errorKey?: string
}

async function findColleague(email: string, ownEmail: string, orgId: string): Promise<SearchOutcome> {
  if (email === toLowerTrimmed(ownEmail)) return { errorKey: 'delegation.notSelf' }
  try {
    const inOffice = [where('orgId', '==', orgId), where('email', '==', email)]
    const [profile] = peopleToChoose(await readList<UserProfile>(db, dataPath(usersCollection), inOffice))
    if (!profile) return { errorKey: 'delegation.notInOffice' }
    return { colleague: { uid: profile.id, name: profile.name || email, email } }
  } catch (error) {
    console.warn('[DOSTĘP ASYSTENTKI] wyszukiwanie:', errorMessage(error))
    return { errorKey: 'delegation.searchError' }
  }
}

export function NewGrant({ ownEmail, orgId, onGrant }: Props) {
  const { t } = useText()
  const [typed, setTyped] = useState('')
  const [{ colleague, errorKey }, setOutcome] = useState<SearchOutcome>({})
  const [scope, setScope] = useState<DelegationScope>(defaultDelegationScope)
  const [isSearching, run] = useBusy()
  const email = toLowerTrimmed(typed)

  const search = () =>
    run(async () => {
      if (!email) return
      setOutcome({})
      setOutcome(await findColleague(email, ownEmail, orgId))
    })

  async function grant(assistant: DelegationParty) {
    if (!(await onGrant(assistant, scope))) return
    setTyped('')
    setOutcome({})
    setScope(defaultDelegationScope)
  }

  return (
    <>
      <Field label={t('delegation.grantNew')} error={errorKey && t(errorKey)}>
        <div className="flex gap-2">
          <TextInput
            className="min-w-0 flex-1"
            inputMode="email"
            autoCapitalize="none"
            placeholder={t('delegation.searchPlaceholder')}
            value={typed}
            onChange={setTyped}
            onEnter={search}
          />
          <Button size="lg" icon={Search} disabled={!email} busy={isSearching} onClick={search}>
            {t('delegation.search')}
          </Button>
        </div>
      </Field>
      {colleague && (
        <div className="flex flex-col gap-3 rounded-md bg-fill p-3">
          <p className="flex items-center gap-2.5">
            <Avatar name={colleague.name} active />
            <span className="min-w-0 wrap-anywhere">
              <span className="font-medium">{colleague.name}</span>
              <span className="caption block">{colleague.email}</span>
            </span>
          </p>
          <fieldset>
            <legend className="mb-1.5 text-sm font-medium text-soft">{t('delegation.scopeTitle')}</legend>
            <FormGrid>
              {delegationScopeKeys.map((key) => (
                <Checkbox
                  key={key}
                  label={t(scopeTexts[key].label)}
                  hint={t(scopeTexts[key].hint)}
                  checked={scope[key]}
                  onChange={(isAllowed) => setScope({ ...scope, [key]: isAllowed })}
                />
              ))}
            </FormGrid>
          </fieldset>
          <Button variant="primary" className="self-end" onClick={() => grant(colleague)}>
            {t('delegation.grant')}
          </Button>
        </div>
      )}
    </>
  )
}
