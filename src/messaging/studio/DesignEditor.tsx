import { Images, Plus } from 'lucide-react'
import { type RequestConfirm, isConfirmed } from '@/ui/confirmRequest'
import { emailBlockTypes } from '@/core/email/emailStyles'
import { emptyBlock, firstNamePlaceholder } from '@/core/email/renderEmailHtml'
import type { EmailBlock, EmailTemplate } from '@/core/records/messages'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Segments } from '@/ui/Segments'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { BlockEditor, SizeSlider } from './BlockEditor'

const longestLine = 200
const usualLogoWidth = 120

type ChangeTemplate = (change: (template: EmailTemplate) => EmailTemplate) => void

interface Props {
  template: EmailTemplate
  change: ChangeTemplate
  /** Opens the library for the logo, or for the picture of a block. */
  onLibrary: (target: string) => void
  requestConfirm: RequestConfirm
}

export const logoTarget = 'logo'

export function DesignEditor({ template, change, onLibrary, requestConfirm }: Props) {
  const { t } = useText('emailStudio')
  const { t: text } = useText()
  const blocks = template.blocks ?? []
  const set = (changes: Partial<EmailTemplate>) => change((old) => ({ ...old, ...changes }))
  const setBlocks = (next: (blocks: EmailBlock[]) => EmailBlock[]) =>
    change((old) => ({ ...old, blocks: next(old.blocks ?? []) }))
  const sides = [
    { value: 'left', label: text('sek.AgentEmailStudio.doLewej') },
    { value: 'center', label: text('sek.AgentEmailStudio.doSrodka') },
    { value: 'right', label: text('sek.AgentEmailStudio.doPrawej') },
  ] as const

  function moveEmailBlock(index: number, step: -1 | 1) {
    setBlocks((old) => {
      if (!old[index + step]) return old
      const next = [...old]
      ;[next[index], next[index + step]] = [next[index + step], next[index]]
      return next
    })
  }
  async function deleteBlock(id: string | undefined) {
    if (await isConfirmed(requestConfirm, t('confirmDeleteBlock'), 'danger'))
      setBlocks((old) => old.filter((block) => block.id !== id))
  }
  const nameButton = (field: 'subject' | 'mainHeadline') => (
    <Button
      size="sm"
      variant="ghost"
      onClick={() => change((old) => ({ ...old, [field]: `${old[field] ?? ''}${firstNamePlaceholder()}` }))}
    >
      {t('insertNameButton')}
    </Button>
  )

  return (
    <Card>
      <div className="flex flex-col gap-4">
        <div className="flex gap-2">
          <TextInput
            className="flex-1"
            aria-label={t('logoUrlPlaceholder')}
            placeholder={t('logoUrlPlaceholder')}
            value={template.logoUrl}
            onChange={(logoUrl) => set({ logoUrl })}
          />
          <Button size="lg" icon={Images} onClick={() => onLibrary(logoTarget)}>
            {t('libraryButton')}
          </Button>
        </div>
        {template.logoUrl && (
          <div className="flex flex-wrap items-center gap-3">
            <SizeSlider
              min={40}
              max={240}
              unit="px"
              value={Number(template.logoWidth) || usualLogoWidth}
              onChange={(logoWidth) => set({ logoWidth })}
            />
            <Segments
              label={text('sek.AgentEmailStudio.logo', { v: '' })}
              options={sides}
              value={template.logoAlign ?? 'left'}
              onChange={(logoAlign) => set({ logoAlign })}
            />
          </div>
        )}
        <PoleTekstowe
          etykieta={t('subjectPlaceholder').replace('...', '')}
          actions={nameButton('subject')}
          tryb="krotkie"
          max={longestLine}
          podpowiedz={t('subjectPlaceholder')}
          value={template.subject}
          onChange={(subject) => set({ subject })}
        />
        <PoleTekstowe
          hint={t('subjectBHint')}
          tryb="krotkie"
          max={longestLine}
          podpowiedz={t('subjectBPlaceholder')}
          value={template.subjectB}
          onChange={(subjectB) => set({ subjectB })}
        />
        <PoleTekstowe
          etykieta={t('headlineLabel')}
          actions={nameButton('mainHeadline')}
          tryb="krotkie"
          max={longestLine}
          podpowiedz={t('headlinePlaceholder')}
          value={template.mainHeadline}
          onChange={(mainHeadline) => set({ mainHeadline })}
        />
        <Segments
          className="self-start"
          label={t('headlineLabel')}
          options={sides}
          value={template.headlineAlign ?? 'left'}
          onChange={(headlineAlign) => set({ headlineAlign })}
        />
        {blocks.map((block, index) => (
          <BlockEditor
            key={block.id}
            block={block}
            isFirst={index === 0}
            isLast={index === blocks.length - 1}
            change={(changes) =>
              setBlocks((old) => old.map((one) => (one.id === block.id ? { ...one, ...changes } : one)))
            }
            onMove={(step) => moveEmailBlock(index, step)}
            onDelete={() => deleteBlock(block.id)}
            onLibrary={() => onLibrary(block.id ?? '')}
          />
        ))}
        <div className="border-t pt-3">
          <h3 className="mb-2 font-semibold">{text('sek.AgentEmailStudio.dolozElement')}</h3>
          <div className="flex flex-wrap gap-2">
            {emailBlockTypes.map(({ type, labelKey }) => (
              <Button key={type} size="sm" icon={Plus} onClick={() => setBlocks((old) => [...old, emptyBlock(type)])}>
                {text(labelKey)}
              </Button>
            ))}
          </div>
        </div>
      </div>
    </Card>
  )
}
