import styles from './BuildInfoPanel.module.css'
import type { BuildInfo } from './buildInfo'

export function BuildInfoPanel({ build: { commit, versions } }: { build: BuildInfo }) {
  return (
    <div className={styles.panel}>
      <h2>commit：</h2>
      <p>{commit}</p>
      <h2>package-lock.json:</h2>
      <dl>
        {versions.map(([name, version]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{version}</dd>
          </div>
        ))}
      </dl>
    </div>
  )
}
