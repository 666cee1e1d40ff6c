/** How a backend words it that it predates a part of the chat. Callers then make do with less. */

const isMissingChatFeatureError = (text: string): boolean =>
  /chat_message_hides|chat_conversation_clears|clear_chat_history_for_me|hide_team_chat_messages|reveal_chat_inbox|schema cache|does not exist|could not find the/i.test(
    text,
  );

export const isMissingMessageColumnError = (text: string): boolean =>
  /could not find the.*column|schema cache|notify_preview|ephemeral_/is.test(text);

/** The answer of a request about hidden messages or cleared chats; null where the backend has neither. */
export async function unlessFeatureMissing<Data>(
  request: PromiseLike<{ data: Data; error: { message: string } | null }>,
): Promise<Data | null> {
  const { data, error } = await request;
  if (error && !isMissingChatFeatureError(error.message)) throw new Error(error.message);
  return data;
}
