import { createContext, use } from 'react'
import { ChatInputController } from './ChatInputController'

/** The field of the page on which a card lies. */
export const ChatInput = createContext(new ChatInputController())

export const useChatInput = () => use(ChatInput)
