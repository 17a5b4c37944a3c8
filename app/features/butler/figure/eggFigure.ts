import { EggDrawing } from './EggDrawing'
import { eggMovements } from './eggMovements'
import type { Figure } from './Figure'

export const figure: Figure = { Drawing: EggDrawing, movements: eggMovements }
