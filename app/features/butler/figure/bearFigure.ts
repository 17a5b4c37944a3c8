import { BearDrawing } from './BearDrawing'
import { bearMovements } from './bearMovements'
import type { Figure } from './Figure'

export const figure: Figure = { Drawing: BearDrawing, movements: bearMovements }
