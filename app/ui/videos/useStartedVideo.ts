import { useEffect, useRef } from 'react'
import { startVideo } from './startVideo'

/** For a video that starts by itself. */
export function useStartedVideo() {
  const video = useRef<HTMLVideoElement>(null)
  useEffect(() => {
    if (video.current) void startVideo(video.current)
  }, [])
  return video
}
