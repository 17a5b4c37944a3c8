import { useStartedVideo } from './useStartedVideo'

/** Starts by itself, plays without end and yields to no other. */
export function LoopingVideo({ source, className }: { source: string; className?: string }) {
  const video = useStartedVideo()
  // biome-ignore lint/a11y/useMediaCaption: short clips without words
  return <video ref={video} src={source} className={className} loop playsInline preload="auto" />
}
