import { type RequestConfirm, isConfirmed } from '@/ui/confirmRequest'
import type { EmailTemplate } from '@/core/records/messages'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { Segments } from '@/ui/Segments'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { blocksOfLayout, emailReadyLayouts } from './readyLayouts'

interface Props {
  agentEmail: string
  template: EmailTemplate
  set: (changes: Partial<EmailTemplate>) => void
  requestConfirm: RequestConfirm
}

/** Ready layouts, and what holds for the whole mail. */
export function LookPanel({ agentEmail, template, set, requestConfirm }: Props) {
  const { t } = useText('sek.AgentEmailStudio')

  async function applyReadyLayout(layout: (typeof emailReadyLayouts)[number]) {
    const isEmpty = !template.blocks?.length
    if (isEmpty || (await isConfirmed(requestConfirm, t('toZastapiObecnaTrescWiadomosciGotowym'))))
      set({ blocks: blocksOfLayout(layout, agentEmail) })
  }

  return (
    <>
      <Card title={t('zacznijOdGotowegoUkladu')} text={t('jednoKlikniecieUkladaCalaWiadomoscPotem')}>
        <div className="grid gap-2 sm:grid-cols-2">
          {emailReadyLayouts.map((layout) => (
            <button
              key={layout.id}
              type="button"
              className="rounded-lg border p-3 text-left hover:bg-fill"
              onClick={() => applyReadyLayout(layout)}
            >
              <span className="block font-semibold">{t(layout.nameKey)}</span>
              <span className="caption block">{t(layout.hintKey)}</span>
            </button>
          ))}
        </div>
      </Card>
      <Card title={t('wygladWiadomosci')}>
        <div className="flex flex-col gap-4">
          <Field label={t('styl')}>
            <Segments
              value={template.style ?? 'editorial'}
              onChange={(style) => set({ style })}
              options={[
                { value: 'editorial', label: t('stylElegancki') },
                { value: 'light', label: t('stylJasny') },
                { value: 'dark', label: t('stylCiemny') },
              ]}
            />
          </Field>
          <Field label={t('czcionka')}>
            <Segments
              value={template.fontFamily ?? 'sans'}
              onChange={(fontFamily) => set({ fontFamily })}
              options={[
                { value: 'sans', label: t('czcionkaNowoczesna') },
                { value: 'serif', label: t('czcionkaKlasyczna') },
              ]}
            />
          </Field>
          <Field label={t('szerokosc')}>
            <Segments
              value={Number(template.width) || 640}
              onChange={(width) => set({ width })}
              options={[
                { value: 600, label: t('szerokoscStandardowa') },
                { value: 640, label: t('szerokoscSzeroka') },
                { value: 680, label: t('szerokoscBardzoSzeroka') },
              ]}
            />
          </Field>
          <Field label={t('nazwaWNaglowkuNpTwojeBiuro')}>
            <TextInput value={template.brandName} onChange={(brandName) => set({ brandName })} />
          </Field>
          <Field label={t('podpisPodNazwa')}>
            <TextInput value={template.brandTagline} onChange={(brandTagline) => set({ brandTagline })} />
          </Field>
          <Field label={t('zajawkaWidocznaNaLiscieMailiObok')} hint={t('zajawkaToTekstKtorySkrzynkaPokazuje')}>
            <TextInput value={template.preheader} onChange={(preheader) => set({ preheader })} />
          </Field>
        </div>
      </Card>
    </>
  )
}
