import { WordCloudWordModel } from '../../../../shared/records/monthlyReport'
import { single } from '../../../core/single'
import template from './wordCloud.html?raw'

export type WordCloudStyle = 'cloudWhite' | 'cloudYellow' | 'squareYellow'

export const wordsJson = (words: readonly WordCloudWordModel[]): string =>
  JSON.stringify(words.map(WordCloudWordModel.toJson))

/** The page that draws the words. People wrote them: none of them ends the place where they stand. */
export function wordCloudPage(json: string, style: WordCloudStyle, width: number, height: number): string {
  const values: Record<string, string> = {
    STYLE: style,
    JSON: json.replaceAll('<', '\\u003c').replaceAll('&', '\\u0026'),
    WIDTH: String(Math.trunc(width)),
    HEIGHT: String(Math.trunc(height)),
  }
  return template.replace(/\{\{(\w+)\}\}/g, (_, name) => values[name] ?? '')
}

export interface Drawn {
  json: string
  style: WordCloudStyle
  picture: string
}

/** Clouds that were drawn since the start. A key has one picture, which holds for the same words and style. */
const drawnClouds = single(() => new Map<string, Drawn>())

export function drawnCloud(key: string, json: string, style: WordCloudStyle): string | null {
  const drawn = drawnClouds().get(key)
  return drawn?.json === json && drawn.style === style ? drawn.picture : null
}

/** An empty picture forgets the one before. */
export function keepCloud(key: string, drawn: Drawn): void {
  if (drawn.picture) drawnClouds().set(key, drawn)
  else drawnClouds().delete(key)
}
