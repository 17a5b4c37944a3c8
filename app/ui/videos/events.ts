/** A video is about to play in the video dialog. */
export class VideoPlayEvent {
  constructor(readonly source: string) {}
}
