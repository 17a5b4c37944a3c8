import { createRoot } from 'react-dom/client'
import { HostPanel } from './HostPanel'

const place = document.getElementById('panel')
if (place) createRoot(place).render(<HostPanel />)
