import { manifestValue } from '../../core/manifest'

/** The first of the stock covers, as long as none has been chosen. */
export const defaultPlanCover = () => `${manifestValue('cos/url')}/fenmo/cover/1.png`
