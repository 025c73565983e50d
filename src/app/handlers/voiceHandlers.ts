// Voice commands, from the utterance to the answers given in their windows.
import type { LoadedLead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { handleInitiateCall } from '@/leads/contact/calls'
import { handleInitiateSms } from '@/leads/contact/sms'
import { wylaczMikrofony } from '@/platform/microphones'
import type { ExecutorDeps } from '@/voice/actions/batch'
import { type CommandDeps, handleKelvoBrainDump, runConfirmedActions } from '@/voice/commands/handleKelvoBrainDump'
import { wykonajAkcjeGlosowe } from '@/voice/commands/wykonajAkcjeGlosowe'
import { handleViewChange, navigateToLead } from '../navigation/moves'
import type { Root } from '../root'
import { openSale, updateLeadStatus } from './leadChanges'
import { rememberLifeFacts } from './rememberLifeFacts'
import { offerVoiceUndo } from './undo'

function executorDeps(root: Root): ExecutorDeps {
  return {
    ...root,
    leads: root.leads.map(root.maskLead),
    handleInitiateCall: (lead) => handleInitiateCall(root, lead),
    handleInitiateSms: (lead, text) => handleInitiateSms(root, lead, text),
    openSale: (lead) => openSale(root, lead),
    updateLeadStatus: (leadId, status) => updateLeadStatus(root, leadId, status),
    rememberLifeFacts: (text, leadId) => rememberLifeFacts(root, text, leadId),
    offerUndo: (undo) => offerVoiceUndo(root, undo),
    navigateToLead: (leadId) => navigateToLead(root, leadId),
    handleViewChange: (view) => handleViewChange(root, view),
  }
}

function commandDeps(root: Root): CommandDeps {
  return { ...root, executeVoiceActions: (...batch) => wykonajAkcjeGlosowe(executorDeps(root), ...batch) }
}

export function runVoiceCommand(root: Root, utterance: string): Promise<void> {
  wylaczMikrofony()
  return handleKelvoBrainDump(commandDeps(root), utterance)
}

export function answerClientChoice({ wyborKlienta, setWyborKlienta }: Root, lead: LoadedLead | null): void {
  setWyborKlienta(null)
  wyborKlienta?.resolve(lead)
}

export async function confirmVoiceActions(root: Root): Promise<void> {
  const { pendingVoiceConfirm: pending, setPendingVoiceConfirm } = root
  if (!pending) return
  setPendingVoiceConfirm(null)
  await runConfirmedActions(commandDeps(root), pending.actions)
}

export function cancelVoiceActions({ setPendingVoiceConfirm, setIsQuickCaptureOpen, setAiToast }: Root): void {
  setPendingVoiceConfirm(null)
  setIsQuickCaptureOpen(false)
  setAiToast({ type: 'info', message: translate('quickCapture.voiceActionCancelled') })
}
