import { writeFileSync } from 'node:fs'
import { pack } from '../core/learning/packed'
import type { Told } from '../features/capture/naming/clues'
import { learnedNames, learnedPhrases } from '../features/capture/naming/learned'
import { readNameExamples, readPhraseExamples } from '../features/capture/naming/learning/examples'
import { learnNames, learnPhrases } from '../features/capture/naming/learning/learnNames'
import { namesAmong } from '../features/capture/naming/namesAmong'
import { shortened } from '../features/capture/naming/shortened'
import { learnedFile } from '../features/chat/reading/learned'
import { exampleDay, readExamples } from '../features/chat/reading/learning/examples'
import { learn } from '../features/chat/reading/learning/learn'
import { scoresOf } from '../features/chat/reading/learning/score'
import { readText } from '../features/chat/readSentence'

const rows = readNameExamples()
const phrases = readPhraseExamples()
const isLearned = ({ isKept }: { isKept: boolean }) => !isKept
writeFileSync(learnedNames.file, pack(learnNames(rows.filter(isLearned)).weights))
writeFileSync(learnedPhrases.file, pack(learnPhrases(phrases.filter(isLearned)).weights))
const keptRows = rows.filter(({ isKept }) => isKept)
const named = keptRows.filter(({ row, areRight }) => areRight[row.texts.indexOf(namesAmong(row)[0] as Told)])
console.log(`Of ${keptRows.length} payments that it has not learned from, ${named.length} have a good name.`)
const keptPhrases = phrases.filter(({ isKept }) => isKept)
const shortenedWell = keptPhrases.filter(({ text, name }) => shortened(text) === name)
console.log(`Of ${keptPhrases.length} long texts, ${shortenedWell.length} are shortened as they should be.`)
if (process.argv.includes('names')) process.exit()

const examples = readExamples()
writeFileSync(learnedFile, pack(learn(examples.filter(({ isKept }) => !isKept)).weights))
const kept = examples.filter(({ isKept }) => isKept)
const scores = scoresOf(kept, (text) => readText(text, exampleDay, ['小本']))
const percent = (part: number, all: number) => (all > 0 ? Math.round((1000 * part) / all) / 10 : 0)
console.log('Of 100 messages that it has not learned from:')
console.table(
  Object.fromEntries(
    Object.entries(scores).map(([kind, { all, names, named, ...outcomes }]) => [
      kind,
      {
        ...Object.fromEntries(
          Object.entries(outcomes).map(([outcome, count]) => [outcome, percent(count, all)]),
        ),
        'good names': percent(names, named),
      },
    ]),
  ),
)
