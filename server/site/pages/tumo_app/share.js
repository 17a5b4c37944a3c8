const redirect = new URLSearchParams(location.search).get('mxredirect') ?? ''
const code = /code=(\d*)/.exec(redirect)?.[1] ?? ''

document.getElementById('code').textContent = code
document.getElementById('copy').addEventListener('click', async () => {
  const isCopied = await navigator.clipboard.writeText(code).then(
    () => true,
    () => false,
  )
  document.getElementById('copied').textContent = isCopied ? '已复制' : '复制失败，请长按匹配码复制'
})
