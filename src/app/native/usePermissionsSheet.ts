import { useEffect, useState } from 'react'
import { readPreference, writePreference } from '@/platform/native/preferences'

const onboardedKeys = ['kelvo_permissions_onboarded', 'kelvo_caller_onboarded_v1']

/** The permissions sheet shows once on a phone. */
export function usePermissionsSheet() {
  const [isOpen, setOpen] = useState(false)

  useEffect(() => {
    void Promise.all(onboardedKeys.map(readPreference)).then((marks) => setOpen(!marks.every(Boolean)))
  }, [])

  function finish() {
    setOpen(false)
    for (const key of onboardedKeys) void writePreference(key, 'true')
  }

  return { isOpen, finish }
}
