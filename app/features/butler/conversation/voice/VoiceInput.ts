import { type Completer, completer } from '../../../../core/completer'
import { getLogger } from '../../../../core/log'
import { Observable } from '../../../../core/Observable'
import {
  type Recording,
  type RecordingProgress,
  startRecorder,
  stopRecorder,
} from '../../../../host/recorder'
import { showToast } from '../../../../ui/toast'
import { keepNewestRecording } from './keepNewestRecording'
import { VoiceLevel } from './voiceLevel'

/** ms */
const shortest = 1000
const longest = 60_000

type End = 'sent' | 'dropped' | 'tooLong'

const log = getLogger('VoiceInput')

/** What somebody says while the finger is on the button. */
export class VoiceInput {
  /** The finger rests where letting go deletes the recording. */
  readonly isCancelling = new Observable(false)
  /** Null until the microphone is on. */
  readonly progress = new Observable<{ length: number; level: number } | null>(null)
  private level = new VoiceLevel()
  private press: Completer<End> | null = null
  /** The phone has one microphone: a second recording waits until the first has let go of it. */
  private last = Promise.resolve()

  /** @param send false when it didn't arrive, which the person has been told then */
  constructor(private readonly send: (recording: Recording) => Promise<boolean>) {}

  /** Ends with the press, which a recording may still follow. */
  async startVoicePress(): Promise<void> {
    if (this.press) return
    const press = completer<End>()
    this.press = press
    this.isCancelling.value = false
    this.progress.value = null
    this.level = new VoiceLevel()
    this.last = this.last.then(() => this.record(press))
    await press.promise
  }

  finishVoicePress(end: End = this.isCancelling.value ? 'dropped' : 'sent'): void {
    this.press?.complete(end)
    this.press = null
  }

  /** Whoever lets go before the microphone is on has it switched off at once. */
  private async record(press: Completer<End>): Promise<void> {
    try {
      log.info(`startOrStopRecording cancel = ${this.isCancelling.value}`)
      if (!(await startRecorder((progress) => this.follow(press, progress)))) return showToast('没有权限')
      log.info('start record')
      const end = await press.promise
      const recording = await stopRecorder()
      const { sound, length } = recording
      log.info(`startOrStopRecording cancel = ${end === 'dropped'}`)
      // A full phone can send what was said all the same.
      const path = await keepNewestRecording(end === 'dropped' ? null : sound).catch((error) => {
        log.warning(`${error}`)
        return ''
      })
      log.info(`stop record: path = ${path}, size = ${sound.size}, duration = ${Math.trunc(length / 1000)}`)
      if (end === 'dropped') return
      if (length <= shortest) return showToast('录音时间太短')
      void this.sendRecording(recording, end)
    } catch (error) {
      log.severe(`startOrStopRecording: ${error}`, error)
      showToast('无法录音，请检查麦克风')
    } finally {
      if (this.press === press) this.finishVoicePress('dropped')
    }
  }

  private follow(press: Completer<End>, { length, loudness }: RecordingProgress): void {
    if (this.press !== press) return
    this.progress.value = { length, level: this.level.take(loudness, length) }
    if (length >= longest) this.finishVoicePress(this.isCancelling.value ? 'dropped' : 'tooLong')
  }

  private async sendRecording(recording: Recording, end: End): Promise<void> {
    const isSent = await this.send(recording)
    if (isSent && end === 'tooLong') showToast('录音时间过长，已为您自动发送')
  }
}
