// The phone shell puts one object into the page before the client loads: its platform and its plugins by name.

interface PhoneShell {
  platform: 'android' | 'ios'
  plugins: Record<string, unknown>
}

declare global {
  var kelvoShell: PhoneShell | undefined
}

/** What a plugin gives back for a listener that was added. */
export interface PluginListener {
  remove(): Promise<void>
}

/** A plugin of the shell; nothing in a browser, or in a shell that was built without it. */
export function shellPlugin<Plugin>(name: string): Plugin | undefined {
  return globalThis.kelvoShell?.plugins[name] as Plugin | undefined
}

/** Uses an optional feature of the phone. Gives nothing when its plugin is missing or fails. */
export async function askPlugin<Plugin, Answer>(
  plugin: Plugin | undefined,
  ask: (plugin: Plugin) => Promise<Answer>,
): Promise<Answer | undefined> {
  try {
    return plugin && (await ask(plugin))
  } catch {
    return undefined
  }
}
