/** A video is about to play in the video dialog. Fired by whoever opens the dialog, before. */
export class VideoPlayEvent {
  constructor(readonly source: string) {}
}
