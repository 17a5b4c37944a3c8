import { getLogger } from '../../../../core/log'
import { ValueNotifier } from '../../../../core/Observable'
import { single } from '../../../../core/single'
import { showToast } from '../../../../ui/toast'

/** Plays one voice message at a time. */
class VoicePlayer {
  /** The message that is heard. */
  readonly playing = new ValueNotifier<string | null>(null)
  private sound: HTMLAudioElement | null = null

  toggleVoicePlayback(messageId: string, url: string): void {
    const isPlaying = this.playing.value === messageId
    this.stop()
    if (isPlaying) return
    const sound = new Audio(url)
    this.sound = sound
    this.playing.value = messageId
    const end = () => this.sound === sound && this.stop()
    sound.addEventListener('ended', end)
    sound.play().catch((error) => {
      // Whoever stops it before it has begun knows that.
      if (this.sound !== sound) return
      getLogger('ItemAudioMessageWidget').warning(`_togglePlay: ${error}`, error)
      this.stop()
      showToast('语音播放失败，请稍后再试')
    })
  }

  stop(): void {
    this.sound?.pause()
    this.sound = null
    this.playing.value = null
  }
}

export const voicePlayer = single(() => new VoicePlayer())
