import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'

/** Words of the server, in which "\n" stands for a line break. */
export function showExplanation(title: string, text: string): void {
  void showCustomMessageDialog({
    title,
    content: text.replaceAll('\\n', '\n'),
    contentAlign: 'left',
    buttons: 'none',
    showBottomClose: true,
  })
}
