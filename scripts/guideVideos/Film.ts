import { spawn } from 'node:child_process'
import { once } from 'node:events'

/** Writes pictures into a film. Needs ffmpeg. */
export class Film {
  private readonly ffmpeg

  constructor(file: string, framesPerSecond: number, ...options: string[]) {
    const input = ['-f', 'image2pipe', '-c:v', 'mjpeg', '-framerate', String(framesPerSecond), '-i', '-']
    const output = ['-c:v', 'libx264', '-crf', '30', '-preset', 'veryslow', '-pix_fmt', 'yuv420p']
    this.ffmpeg = spawn(
      'ffmpeg',
      ['-y', '-loglevel', 'error', ...input, ...options, ...output, '-movflags', '+faststart', file],
      { stdio: ['pipe', 'inherit', 'inherit'] },
    )
  }

  /** A JPEG. */
  add(picture: Buffer): void {
    this.ffmpeg.stdin.write(picture)
  }

  async end(): Promise<void> {
    this.ffmpeg.stdin.end()
    await once(this.ffmpeg, 'exit')
  }
}
