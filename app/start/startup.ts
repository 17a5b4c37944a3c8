/** True once the home page was opened; before that every location leads to the start page. */
export const startup = { done: false }
