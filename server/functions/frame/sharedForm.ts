import { z } from 'zod'
import { isNews, mergeForm, type Replaced } from '@/core/merging/mergeForm'

/** Goes with a form that others may save meanwhile: how it opened, and which of their changes it has shown. */
export function openedWith<Form extends z.ZodType>(form: Form) {
  return {
    przed: form.optional(),
    pokazane: z.array(z.object({ place: z.string(), theirs: z.unknown() })).default([]),
  }
}

/** What to store of the form; with `zastapi` nothing, since these changes of others have to be shown first. */
export function mergeTyped<Form extends object>(
  edited: Form,
  { przed, pokazane }: { przed?: Form; pokazane: readonly Replaced[] },
  stored: Form,
): { merged: Form; zastapi?: Replaced[] } {
  if (!przed) return { merged: { ...stored, ...edited } }
  const { merged, replaced } = mergeForm({ opened: { ...stored, ...przed }, edited: { ...stored, ...edited } }, stored)
  return isNews(replaced, pokazane) ? { merged: stored, zastapi: replaced } : { merged }
}
