-- What the assistant found nothing under, while it asks for another name.
alter table public.chat_messages add column word_not_found text;
call public.limit_text('chat_messages', 'word_not_found', 4000);

update public.chat_messages set word_not_found = substring(content from '^«([^»]+)»')
where role = 'assistant' and content ~ '^«[^»]+» (?:на полках|в названиях) нет\..* Что открыть\?$';
