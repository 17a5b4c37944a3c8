import { readJsonInt, readJsonString } from '../../../../../shared/json'
import { getLogger } from '../../../../core/log'
import { classes } from '../../../../ui/classes'
import { useObservable } from '../../../../ui/useObservable'
import type { ImMessage } from '../../../chat/imTypes'
import { isOwnSideMessage, readChatCardData } from '../keeperMessages'
import { voicePlayer } from '../voice/VoicePlayer'
import bubbles from './bubbles.module.css'
import { ChatRow } from './ChatRow'
import styles from './VoiceMessageBubble.module.css'

/** What somebody has said. The longer it is, the wider. */
export function VoiceMessageBubble({ message }: { message: ImMessage }) {
  const { url, seconds } = voiceAudioInfo(message)
  const isOwn = isOwnSideMessage(message)
  const isPlaying = useObservable(voicePlayer().playing) === message.body.id
  return (
    <ChatRow message={message}>
      <button
        type="button"
        className={classes(bubbles.bubble, bubbles.own, styles.voice, !isOwn && styles.mirrored)}
        style={{ width: 77 + ((Math.min(seconds, 60) - 1) / 60) * 104 }}
        aria-label={`${isPlaying ? '停止播放' : '播放语音'} ${seconds}秒`}
        aria-pressed={isPlaying}
        onClick={() => voicePlayer().toggleVoicePlayback(message.body.id, url)}
      >
        <span>{seconds}"</span>
        <svg width={20} height={20} viewBox="0 0 20 20" aria-hidden>
          <path d="M13 9a1.6 1.6 0 0 0 0 2" />
          <path d="M10 6.600a5.200 5.200 0 0 0 0 6.800" />
          <path d="M7 4.200a8.800 8.800 0 0 0 0 11.600" />
        </svg>
      </button>
    </ChatRow>
  )
}

function voiceAudioInfo(message: ImMessage): { url: string; seconds: number } {
  try {
    const data = readChatCardData(message)
    const url = readJsonString(data, 'url')
    if (!url) throw new TypeError('a voice message has no recording')
    const seconds = Math.trunc(readJsonInt(data, 'duration') / 1000)
    return { url, seconds: Math.max(1, Math.min(1000, seconds)) }
  } catch (error) {
    getLogger('VoiceMessageBubble').warning(`audioInfo error ${error}`)
    throw error
  }
}
