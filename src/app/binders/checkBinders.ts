import type { ViewId } from '@/core/views'

/** Only some people may open these. What hides a menu entry guards nothing: links and other screens lead there too. */
const guardedViews: readonly ViewId[] = [
  'user_management',
  'secretariat',
  'office',
  'panel_menadzera',
  'struktura',
  'devboard',
  'admin_panel',
  'super_admin_dashboard',
]

/** Stops the build where a condition would not be asked, and so its view or window be open to everybody. */
export function checkBinders(files: readonly string[]): void {
  const orphans = files
    .filter((file) => file.endsWith('.when.ts') && !files.includes(file.replace('.when.ts', '.tsx')))
    .map((file) => `src/app/${file}: no binder of this name stands beside it`)
  const unguarded = guardedViews
    .filter((view) => files.includes(`views/${view}.tsx`) && !files.includes(`views/${view}.when.ts`))
    .map((view) => `src/app/views/${view}.tsx: only some may open it, so it needs ${view}.when.ts`)
  const faults = [...orphans, ...unguarded]
  if (faults.length > 0) throw new Error(faults.join('\n'))
}
