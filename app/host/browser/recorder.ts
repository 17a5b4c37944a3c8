import { type ChannelMethods, host } from '../bridge'
import { type Recording, type RecordingProgress, recorderChannelName } from '../recorder'
import { closeMicrophone, microphoneSource, openMicrophone, saidWords } from './microphone'

/** ms */
const tellEvery = 100

/** The first that this browser writes; all of them play each other's but for the oldest. */
const formats = ['audio/mp4;codecs=mp4a.40.2', 'audio/webm;codecs=opus', 'audio/ogg;codecs=opus']

let running: { end(): Promise<Recording> } | null = null

export const recorderChannel: ChannelMethods = {
  async start() {
    await running?.end()
    const context = new AudioContext()
    let stream: MediaStream | null = null
    try {
      stream = microphoneSource.value === 'sample' ? hum(context) : await openMicrophone()
      if (stream) running = record(stream, context)
      else void context.close()
    } catch (error) {
      if (stream) closeMicrophone(stream)
      void context.close()
      throw error
    }
    return stream !== null
  },
  stop() {
    if (!running) throw new Error('nothing is being recorded')
    return running.end()
  },
}

function record(stream: MediaStream, context: AudioContext) {
  const mimeType = formats.find((format) => MediaRecorder.isTypeSupported(format))
  const recorder = new MediaRecorder(stream, mimeType ? { mimeType } : {})
  const pieces: Blob[] = []
  recorder.addEventListener('dataavailable', ({ data }) => pieces.push(data))
  // It also ends when somebody pulls the microphone out.
  const hasStopped = new Promise((done) => recorder.addEventListener('stop', done))
  const measure = loudnessOf(stream, context)
  const begin = performance.now()
  const length = () => Math.round(performance.now() - begin)
  const timer = setInterval(() => {
    const progress: RecordingProgress = { length: length(), loudness: measure() }
    void host.call(recorderChannelName, 'progress', progress)
  }, tellEvery)
  recorder.start()
  return {
    async end(): Promise<Recording> {
      running = null
      const recorded = length()
      clearInterval(timer)
      if (recorder.state !== 'inactive') recorder.stop()
      closeMicrophone(stream)
      await hasStopped
      void context.close()
      return {
        sound: new Blob(pieces, { type: recorder.mimeType }),
        length: recorded,
        words: saidWords.value,
      }
    },
  }
}

function loudnessOf(stream: MediaStream, context: AudioContext): () => number {
  const analyser = context.createAnalyser()
  analyser.fftSize = 512
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Float32Array(analyser.fftSize)
  return () => {
    analyser.getFloatTimeDomainData(samples)
    return Math.min(1, Math.hypot(...samples) / Math.sqrt(samples.length))
  }
}

/** Somebody hums, now louder, now softer. */
function hum(context: AudioContext): MediaStream {
  const target = context.createMediaStreamDestination()
  const voice = new OscillatorNode(context, { type: 'triangle', frequency: 220 })
  const volume = new GainNode(context, { gain: 0.3 })
  const breath = new OscillatorNode(context, { frequency: 1.5 })
  breath.connect(new GainNode(context, { gain: 0.25 })).connect(volume.gain)
  voice.connect(volume).connect(target)
  voice.start()
  breath.start()
  return target.stream
}
