import { useState } from 'react'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { Wheel } from '../../ui/pickers/Wheel'
import { WheelSheet } from '../../ui/pickers/WheelSheet'

const tag = 'valuePermissionDialog'

interface Props {
  current: string
  labels: readonly string[]
}

/** Gives the chosen label, an empty one by its cross, nothing when the sheet was put away. */
export function showVaultPermissionDialog(
  current: string,
  labels: readonly string[],
): Promise<string | undefined> {
  const options = { tag, align: 'bottom', maskColor: 'transparent' } as const
  return showOverlay<string>(<VaultPermissionDialog current={current} labels={labels} />, options)
}

function VaultPermissionDialog({ current, labels }: Props) {
  const [index, setIndex] = useState(Math.max(0, labels.indexOf(current)))
  return (
    <WheelSheet
      title={<span className="medium14_333333">选择金库权限</span>}
      onCancel={() => dismissOverlay(tag, '')}
      onConfirm={() => dismissOverlay(tag, labels[index])}
      footer="双人金库(努力开发中)"
    >
      <Wheel label="金库权限" items={labels} index={index} onTurn={setIndex} />
    </WheelSheet>
  )
}
