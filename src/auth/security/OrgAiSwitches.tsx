import { Sparkles } from 'lucide-react'
import { useState } from 'react'
import { type AiFunctionKey, aiFunctionKeys, isAiFunctionOn, type OrgAiFlags } from '@/core/ai/aiFunctions'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { translate } from '@/core/texts/text'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { SettingRow } from '@/ui/SettingRow'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import { aiFunctionTexts } from './aiFunctionTexts'
import { type OfficeSettingChange, type OfficeSettingDeps, saveOfficeSetting } from './saveOfficeSetting'

interface Props extends OfficeSettingDeps {
  orgData: OrgAiFlags | null
  requestConfirm: RequestConfirm
}

const nameOf = (key: AiFunctionKey) => translate(aiFunctionTexts[key].nazwa)

const allOn = (): OfficeSettingChange => ({
  changes: { aiEnabled: true },
  journal: {
    type: 'info',
    action: 'AI_WLACZONE_DLA_ORGANIZACJI',
    details: 'Administrator włączył z powrotem funkcje AI dla całej organizacji.',
  },
  successText: translate('sek.SettingsView.wlaczonoFunkcjeAi'),
})

const allOff = (): OfficeSettingChange => ({
  changes: { aiEnabled: false },
  journal: {
    type: 'warning',
    action: 'AI_WYLACZONE_DLA_ORGANIZACJI',
    details: 'Administrator wyłączył wszystkie funkcje AI dla całej organizacji.',
  },
  successText: translate('sek.SettingsView.wylaczonoWszystkieFunkcjeAi'),
})

const oneSwitched = (key: AiFunctionKey, isOn: boolean): OfficeSettingChange => ({
  changes: { aiFunctions: { [key]: isOn } },
  journal: {
    type: 'info',
    action: isOn ? 'AI_FUNKCJA_WLACZONA' : 'AI_FUNKCJA_WYLACZONA',
    details: `Administrator ${isOn ? 'włączył' : 'wyłączył'} funkcję AI "${aiFunctionTexts[key].nazwaPl}" dla organizacji.`,
  },
  successText: translate(isOn ? 'sek.SettingsView.wlaczonoFunkcje' : 'sek.SettingsView.wylaczonoFunkcje', {
    nazwa: nameOf(key),
  }),
})

export function OrgAiSwitches(props: Props) {
  const { t } = useText('sek.SettingsView')

  return (
    <Card icon={Sparkles} title={t('sztucznaInteligencjaWOrganizacji')} text={t('ustawienieDlaWszystkichKontWTwoim')}>
      {props.orgData?.aiEnabled === false ? (
        <Banner
          tone="warning"
          title={t('funkcjeAiSaWylaczoneDlaCalej')}
          action={
            <Button size="sm" onClick={() => saveOfficeSetting(props, allOn())}>
              {t('wlaczZPowrotem')}
            </Button>
          }
        >
          {t('zadneDaneTwojejOrganizacjiNieSa')}
        </Banner>
      ) : (
        <FunctionSwitches {...props} />
      )}
    </Card>
  )
}

function FunctionSwitches(props: Props) {
  const { orgData, requestConfirm } = props
  const { t } = useText('sek.SettingsView')
  const [isExpanded, setIsExpanded] = useState(false)
  const switchedOff = aiFunctionKeys.filter((key) => !isAiFunctionOn(orgData, key))
  const areAllOn = switchedOff.length === 0

  function askToSwitchAllOff() {
    const lista = aiFunctionKeys.map((key) => `• ${nameOf(key)}`).join('\n')
    const question = t('wylaczycWszystkieFunkcjeSztucznejIntelig', { lista })
    requestConfirm(question, () => saveOfficeSetting(props, allOff()), 'danger')
  }

  function switchOne(key: AiFunctionKey, isOn: boolean) {
    const save = () => saveOfficeSetting(props, oneSwitched(key, isOn))
    if (isOn) return save()
    const skutek = translate(aiFunctionTexts[key].skutek)
    requestConfirm(t('wylaczycFunkcjeDlaCalejOrganizacjiZmiana', { nazwa: nameOf(key), skutek }), save, 'danger')
  }

  return (
    <div className="-mt-3">
      <SettingRow
        title={t('funkcjeAiWOrganizacji')}
        text={
          areAllOn
            ? t('wszystkieFunkcjeSztucznejInteligencjiSaW')
            : t('wylaczone', { p0: switchedOff.map(nameOf).join(', ') })
        }
        control={<Switch checked={areAllOn} onChange={() => setIsExpanded(!isExpanded)} />}
      />
      {(isExpanded || !areAllOn) && (
        <div className="pt-3">
          <div className="flex flex-wrap items-center justify-between gap-2">
            <h3 className="font-medium">{t('coChceszWylaczyc')}</h3>
            <Button variant="danger-quiet" onClick={askToSwitchAllOff}>
              {t('wylaczWszystkieFunkcjeAi')}
            </Button>
          </div>
          <p className="caption">{t('alboPojedynczo')}</p>
          {aiFunctionKeys.map((key) => (
            <SettingRow
              key={key}
              title={nameOf(key)}
              text={translate(aiFunctionTexts[key].opis)}
              control={<Switch checked={!switchedOff.includes(key)} onChange={(isOn) => switchOne(key, isOn)} />}
            />
          ))}
          {areAllOn && (
            <Button variant="ghost" className="mt-3" onClick={() => setIsExpanded(false)}>
              {t('zwinListe')}
            </Button>
          )}
        </div>
      )}
    </div>
  )
}
