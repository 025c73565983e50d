import { Search } from 'lucide-react'
import { flushSync } from 'react-dom'
import { appendDictation } from '@/core/ai/dictatedText'
import type { Company } from '@/core/records/company'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { failureText } from '@/core/texts/userError'
import { Button } from '@/ui/Button'
import { DictationField } from '@/ui/dictation/DictationField'
import { Field } from '@/ui/Field'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { longestNip, type lookupCompany, nipDigits, typedNip } from './lookupCompany'
import { useCompanyLookup } from './useCompanyLookup'

interface Props {
  nip: string
  onChange: (nip: string) => void
  onFound: (company: Company) => void
  setAiToast: SetToast
}

async function lookupCompanyByNip({ nip, onFound, setAiToast }: Props, lookup: typeof lookupCompany): Promise<void> {
  if (!nipDigits(nip)) return setAiToast(`⚠️ ${translate('addLead.nipPlaceholder')}`)
  setAiToast(`🔍 ${translate('addLead.fetchGus')}...`)
  try {
    const company = await lookup(nip)
    if (!company) return setAiToast(`❌ ${translate('app.toastGusNotFound')}`)
    flushSync(() => onFound(company))
    setAiToast(company.opisAI ? translate('app.toastGusAiLoaded') : `✅ ${translate('app.toastGusLoaded')}`)
  } catch (error) {
    console.error('Błąd pobierania danych z GUS:', error)
    setAiToast(`❌ ${failureText(error, translate('errors.network'))}`)
  }
}

export function CompanyLookup(props: Props) {
  const { nip, onChange } = props
  const { t } = useText('addLead')
  const { isAsking, askRegister } = useCompanyLookup((lookup) => lookupCompanyByNip(props, lookup))

  return (
    <Field label={t('nipSearch')} full>
      <div className="flex items-start gap-2">
        <DictationField
          className="flex-1"
          tryb="nip"
          onTekst={(spoken) => onChange(appendDictation(nip, spoken, 'nip', longestNip))}
        >
          <TextInput
            inputMode="numeric"
            placeholder={t('nipPlaceholder')}
            readOnly={isAsking}
            value={nip}
            onChange={(text) => onChange(typedNip(text))}
            onEnter={askRegister}
          />
        </DictationField>
        <Button size="lg" compact icon={Search} busy={isAsking} onClick={askRegister}>
          {t('fetchGus')}
        </Button>
      </div>
    </Field>
  )
}
