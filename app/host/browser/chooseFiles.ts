import { chooseInApp } from './chooseInApp'

const question = {
  app: '手机',
  title: '选择文件',
  question: '啾朵口袋想要打开手机里的文件',
  answers: ['去选择'],
}

/** The browser's own chooser. It opens only within seconds of a tap: later the phone asks for another one. */
export async function chooseFiles(accept: string, multiple = false): Promise<File[]> {
  if (!navigator.userActivation.isActive && (await chooseInApp(question)) === undefined) return []
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple })
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  })
}
