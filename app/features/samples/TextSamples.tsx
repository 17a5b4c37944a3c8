import { useState } from 'react'
import { texts } from '../../core/texts/en'
import { loadPackageTexts, packageText, type TableName, tableNames } from '../../core/texts/packageTexts'
import { Sample } from './Sample'
import { ChoiceSetting } from './settings'

/** The chat and help packages in each of their languages. */
export function TextSamples() {
  const [language, setLanguage] = useState<TableName>('zh_Hans_CN')
  const change = async (name: TableName) => {
    await loadPackageTexts({ language: name })
    setLanguage(name)
  }
  return (
    <Sample name="packageText" about="应用重新启动后恢复简体中文">
      <ChoiceSetting label="语言" value={language} onChange={change} options={tableNames} />
      {Object.keys(texts.mx_im).map((key) => (
        <p key={key}>{packageText('mx_im', key as keyof typeof texts.mx_im)}</p>
      ))}
      {Object.keys(texts.mx_sop).map((key) => (
        <p key={key}>{packageText('mx_sop', key as keyof typeof texts.mx_sop, '%')}</p>
      ))}
    </Sample>
  )
}
