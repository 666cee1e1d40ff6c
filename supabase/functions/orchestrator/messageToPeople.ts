import { findTool, type ModelTool } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { ModelAnswer } from './askModel.ts';

const SENT = russian`\<(?:написала|отправила|сообщила|передала|позвонила|предупредила|спросила|напишу|отправлю|сообщу|передам|позвоню|предупрежу|спрошу)\>`;
/** What models call a tool that nobody has offered them: «SEND_MESSAGE», «ask_person». */
const MESSENGER = /(?:^|_)(?:send|message|notify|ask|contact|phone|tell|e?mail|sms)(?:_|$)/i;
/** «ASK_USER» puts a question to whoever is speaking. */
const TO_SPEAKER = /user|human|clarif/i;

/** What the person is told where the model writes to people, which it can't: with the text, if there is one. */
export function messageToPeople(
  { text, calls }: ModelAnswer,
  isTrue: boolean,
  offered: readonly ModelTool[],
): { question: string; problem: string } | null {
  const sent = calls.find(({ type }) => MESSENGER.test(type) && !findTool(type, offered));
  if (!sent && (isTrue || calls.length > 0 || !says(text, SENT))) return null;
  const texts = Object.values(sent?.given ?? {}).filter((value) => typeof value === 'string');
  const written = texts.toSorted((one, other) => other.length - one.length)[0];
  if (sent && TO_SPEAKER.test(sent.type)) return written ? { question: written, problem: ASK_IN_WORDS } : null;
  return {
    question: written?.includes(' ') ? `${CANNOT} Вот текст:\n\n${written}` : `${CANNOT} ${OFFER}`,
    problem: CANNOT_SEND,
  };
}

const CANNOT = 'Написать или позвонить людям я не могу.';
const OFFER = 'Могу подготовить текст сообщения или поставить задачу.';
const ASK_IN_WORDS = 'Вопрос человеку задай словами, без вызова.';
const CANNOT_SEND = 'Написать или позвонить людям ты не можешь. Скажи об этом и предложи текст или задачу.';
