/*
 * Offers the insurers found in the catalogue of terms, with an empty choice for working without
 * terms. The choice itself is kept by the parent, and the line below the field tells how far the
 * loading of the terms has got.
 */
import type { useKatalogOwuSzkody } from '@/terms/catalogue'
import { Field } from '@/ui/Field'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import type { DeskState } from '../desk/deskState'

interface Props {
  state: DeskState
  catalogue: ReturnType<typeof useKatalogOwuSzkody>
  disabled: boolean
  onChoose: (company: string) => void
}

/** The insurer whose terms the trainer has at hand. */
export function InsurerChoice({ state, catalogue, disabled, onChoose }: Props) {
  const { t } = useText('trenerAI')
  const { company, terms, isLoadingTerms } = state
  // The catalogue lists products, so a company comes up many times: B, A, B and an empty name give
  // A, B. Before it has loaded the list is empty.
  const companies = [...new Set(catalogue.katalog?.map((product) => product.company))].filter(Boolean).toSorted()
  // Loading goes first, so terms still held from before are not reported as loaded meanwhile.
  const hint = isLoadingTerms ? t('owuLoading') : terms ? t('owuLoaded') : undefined

  return (
    <Field
      label={t('companyLabel')}
      hint={hint}
      error={catalogue.hasFailed && t('companiesFailed')}
      className="max-w-100"
    >
      <Select
        options={[{ value: '', label: t('companyNoOwu') }, ...companies.map((name) => ({ value: name, label: name }))]}
        value={company}
        disabled={disabled}
        onChange={onChoose}
      />
    </Field>
  )
}
