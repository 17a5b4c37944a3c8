import { host } from './bridge'

export const recorderChannelName = 'recorder'

/** Of a recording that runs. */
export interface RecordingProgress {
  /** ms */
  length: number
  /** At this moment, 0 to 1. */
  loudness: number
}

export interface Recording {
  sound: Blob
  /** ms */
  length: number
  /** What was said, where a developer's phone tells it. */
  words: string
}

/** False when the person doesn't let the app listen. Fails when the phone can't record. */
export function startRecorder(follow: (progress: RecordingProgress) => void): Promise<boolean> {
  host.handle(recorderChannelName, (_progress, progress) => follow(progress as RecordingProgress))
  return host.invoke<boolean>(recorderChannelName, 'start')
}

/** Switches the microphone off. */
export const stopRecorder = () => host.invoke<Recording>(recorderChannelName, 'stop')
