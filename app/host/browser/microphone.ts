import { PanelSetting } from '../PanelSetting'
import { Permission, PermissionStatus } from '../permissions'
import { permissionSettings } from './permissionSettings'

/** A sample sound lets a machine without a microphone record too. */
export const microphoneSource = new PanelSetting<'browser' | 'sample'>('microphone.source', 'browser')
/** What the next recordings say: goes to the server beside them, because nobody here understands speech. */
export const saidWords = new PanelSetting('microphone.words', '')

const { denied, granted } = PermissionStatus

/** None when the phone or the browser doesn't allow it. Fails where there is no microphone. */
export async function openMicrophone(): Promise<MediaStream | null> {
  if (permissionSettings[Permission.microphone].value !== granted) return null
  try {
    return await navigator.mediaDevices.getUserMedia({ audio: true })
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotAllowedError') return null
    throw error
  }
}

export function closeMicrophone(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop()
}

/** A browser asks when the microphone is first opened. Better now than with a finger on the button. */
export async function askForMicrophone(): Promise<PermissionStatus> {
  const { value: answer } = permissionSettings[Permission.microphone]
  if (answer !== granted || microphoneSource.value === 'sample') return answer
  try {
    const stream = await openMicrophone()
    if (stream) closeMicrophone(stream)
    return stream ? granted : denied
  } catch {
    // There is none: the recording will say so.
    return granted
  }
}
