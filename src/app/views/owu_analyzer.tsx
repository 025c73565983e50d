import { OwuAnalyzerView } from '@/terms/analyser/OwuAnalyzerView'
import type { BinderProps } from '../root'

export default function TermsAnalyser({ root }: BinderProps) {
  return <OwuAnalyzerView leads={root.leads} setAiToast={root.setAiToast} />
}
