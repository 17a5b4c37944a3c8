import { classes } from '../../../ui/classes'
import { rollSideways } from '../../../ui/rollSideways'
import { TapGuard } from '../../../ui/TapGuard'
import type { ImportSelectViewModel } from './ImportSelectViewModel'
import { importSources } from './importSources'
import styles from './SourceChoice.module.css'

interface Props {
  viewModel: ImportSelectViewModel
  className: string | undefined
}

/** One of the apps whose files can be read. */
export function SourceChoice({ viewModel, className }: Props) {
  return (
    <div className={className} onWheel={rollSideways}>
      {importSources.map((source) => {
        const isSelected = source === viewModel.selectedSource.valueOrNull
        return (
          <TapGuard
            key={source.value}
            className={classes(styles.source, isSelected && styles.selected)}
            aria-pressed={isSelected}
            onTap={() => viewModel.selectSource(source)}
          >
            <img src={source.icon} alt="" width={48} height={48} />
            {source.name}
          </TapGuard>
        )
      })}
    </div>
  )
}
