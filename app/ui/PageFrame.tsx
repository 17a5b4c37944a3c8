export { TitledPageScaffold as PageFrame } from './TitledPageScaffold'
