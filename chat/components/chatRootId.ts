/** The id of the chat's outermost element: what lies over the whole chat is drawn into it. */
export const chatRootId = 'chat-root';
