import { askPlugin, type PluginListener, shellPlugin } from './shell'

interface AppPlugin {
  addListener(event: 'backButton' | 'resume', listener: () => void): Promise<PluginListener>
  exitApp(): Promise<void>
}

const DOUBLE_PRESS_MS = 2000

const app = () => shellPlugin<AppPlugin>('App')

/** Back goes back through the history; where there is none, two quick presses close the app. */
export async function installBackButtonHandler(): Promise<void> {
  let lastPress = 0
  function goBack() {
    if (history.length > 1) history.back()
    else if (Date.now() - lastPress < DOUBLE_PRESS_MS) void askPlugin(app(), (plugin) => plugin.exitApp())
    else lastPress = Date.now()
  }
  await askPlugin(app(), (plugin) => plugin.addListener('backButton', goBack))
}

/** Calls the listener whenever the app comes back to the foreground. Gives the function that stops it. */
export function onAppResume(listener: () => void): () => void {
  const added = askPlugin(app(), (plugin) => plugin.addListener('resume', listener))
  return () => void added.then((handle) => askPlugin(handle, (known) => known.remove()))
}
