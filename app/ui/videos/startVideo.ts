/** With sound, or without where the browser wants a tap first. */
export async function startVideo(video: HTMLVideoElement): Promise<void> {
  try {
    await video.play()
  } catch (error) {
    // Any other error means that it was paused meanwhile, or that it shows its failure itself.
    if (!(error instanceof DOMException && error.name === 'NotAllowedError')) return
    video.muted = true
    await video.play().catch(() => {})
  }
}
