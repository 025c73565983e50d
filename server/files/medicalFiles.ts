// The claims' medical files. No folder of `folders/` leads here, so only the three functions for them reach a byte.
import { storagePath } from '@/core/database/paths'

/** Begins the paths of all medical files of a claim. */
export function medicalFilesOf(caseId: string): string {
  return `${storagePath('szkody_medyczne', caseId)}/`
}

export function medicalFilePath(caseId: string, documentId: string): string {
  return medicalFilesOf(caseId) + storagePath(documentId)
}
