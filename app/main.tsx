import './ui/theme.css'
import './ui/textStyles.css'
import { main } from './start/start'

void main()
