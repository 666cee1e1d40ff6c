/**
 * Pairs Russian replies about actions, and the texts of a task's chat, with their English wording.
 * The whole Russian sentence is the key, marks included: "Переименовано: {n}" and "✓ Переименовано
 * файлов: {n}" are separate entries, and rewording one side of a pair leaves the other as it was.
 * Names in braces are spelled alike on both sides but may move within the sentence: with n = 3,
 * "Ждут ещё {n}" begins in English as "3 more are waiting". Several counts follow a colon, so that
 * one wording suits any number, as in "Items updated: 1". Entries that begin in lower case keep
 * that in English too.
 */
export const EN_ASSISTANT_ACTIONS: Record<string, string> = {
  'Перевод между счетами': 'Transfer between accounts',
  'Запомнить заметку': 'Remember a note',
  'Удалить заметку': 'Delete a note',
  'Укажите раздел: чаты, дела, ресурсы, бюджет, документы или профиль.':
    'Name a section: chats, tasks, stock, budget, documents or profile.',
  'Доступны русский и English.': 'Russian and English are available.',
  'Уточните, что изменить в профиле.': 'Say what to change in the profile.',
  'Профиль не обновился. Попробуйте ещё раз.': 'The profile was not updated. Please try again.',
  'Имя должно содержать от 1 до 80 символов.': 'A name must have 1 to 80 characters.',
  'Пришли код приглашения из профиля коллеги.': 'Send the invitation code from your colleague’s profile.',
  'В разделе «{place}» больше нет карточки «{name}». Повторите перемещение.':
    'The section “{place}” no longer has a card “{name}”. Please move the item again.',
  'Не вижу раздел «{name}». Уточни название как в списке.':
    'I can’t see the section “{name}”. Give its name as it stands in the list.',
  'В пакете нет ресурсов.': 'The batch holds no items.',
  'Обновлено позиций: {n}': 'Items updated: {n}',
  'Ждут ещё {n}: напишите «дальше».': '{n} more are waiting: write “next”.',
  'Сейчас {amount}: с тем, что прошло после подсчёта.': 'Now {amount}, with what has moved since the count.',
  'Остаток уже исправили: сейчас {amount}.': 'The balance has been corrected already: {amount} now.',
  'Нулевых остатков на складе нет — переносить нечего.': 'No item is out of stock, so there is nothing to move.',
  '«{name}» уже есть. Выберите другое название.': '“{name}” already exists. Please choose another name.',
  'Пустое имя позиции.': 'The item has no name.',
  'Не нашла раздел «{name}».': 'The section “{name}” was not found.',
  'Не нашла ресурс «{name}».': 'The item “{name}” was not found.',
  'Нет полей для изменения ресурса.': 'There is nothing to change in the item.',
  'Уточни статус позиции.': 'Say which status the item gets.',
  'Пространство недоступно.': 'The workspace is not available.',
  'Нет доступа к пространству.': 'You have no access to the workspace.',
  'Нет доступа к этому разделу.': 'You have no access to this section.',
  'Нет доступа к этому действию.': 'You have no access to this action here.',
  'На складе пусто — лист остатков собирать не из чего.':
    'The stock is empty: there is nothing to make a balance sheet of.',
  'Собирать не из чего — за этот период движений нет, или уточни что выгрузить.':
    'There is nothing to put in the file: no movements in this period. Or say what to export.',
  'В пакете нет файлов для переименования.': 'The batch holds no files to rename.',
  '✓ Переименовано {n} из {all}. Не вышло: {errors}': '✓ Renamed {n} of {all}. Failed: {errors}',
  '✓ Перемещено в корзину {n} из {all}. Не вышло: {errors}': '✓ Moved to trash: {n} of {all}. Failed: {errors}',
  'Перемещено в корзину: {n}': 'Moved to trash: {n}',
  '✓ Переименовано файлов: {n}': '✓ Files renamed: {n}',
  'Переименовано: {n}': 'Renamed: {n}',
  'Не нашла «{name}».': 'I could not find “{name}”.',
  'Нельзя положить документ в самого себя.': 'A document can’t be put into itself.',
  'Пустая правка документа.': 'There is nothing to change in the document.',
  'В документе нет места «{quote}», или оно там не одно.':
    'The passage “{quote}” is not in the document, or is there more than once.',
  'В задаче нет места «{quote}», или оно там не одно. Задача не изменена.':
    'The passage “{quote}” is not in the task, or is there more than once. The task has not changed.',
  'Не обновился «{name}».': '“{name}” was not updated.',
  'Не нашла папку по id.': 'No folder has that id.',
  'Не нашла папку «{name}».': 'The folder “{name}” was not found.',
  'Это действие уже выполняется.': 'This action is already running.',
  'Пространство изменилось. Вернитесь в пространство исходного запроса.':
    'The workspace has changed. Go back to the workspace in which you asked.',
  'Раздел памяти убран.': 'The memory section has been removed.',
  'Сначала явно попросите создать задачу.': 'First ask explicitly to create a task.',
  'Нет прав': 'No permission',
  'Не собралось. {reason}': 'It could not be made. {reason}',
  'Не ушло в команду: {action}': 'Did not reach the team: {action}',
  'Подходят несколько записей: {names}. Уточните название.':
    'Several records fit: {names}. Please give the exact name.',
  'Уточните запись: нужен полный идентификатор из приложения.':
    'Specify the record: its full id from the app is needed.',
  'Запись недоступна в этом пространстве.': 'The record is not available in this workspace.',
  'Уточните название записи.': 'Give the name of the record.',
  'Не найдена запись «{name}».': 'No record is called “{name}”.',
  'Уточните запись: {names}.': 'Which record do you mean: {names}?',
  'Остатки склада: {summary}. Файл в чате.': 'Stock balances: {summary}. The file is in the chat.',
  'Остатки склада: {title}.': 'Stock balances: {title}.',
  'Готово: {title}': 'Ready: {title}',
  'Готово: {title}. Файл скачан на устройство.': 'Ready: {title}. The file was saved on this device.',
  'Остатки склада: {summary}. Файл скачан на устройство.':
    'Stock balances: {summary}. The file was saved on this device.',
  'Не удалось сделать фото. Попробуйте ещё раз.': 'The picture could not be made. Please try again.',
  'Не поняла, что нарисовать. Напишите, что должно быть на фото.':
    'I did not get what to draw. Say what the picture should show.',
  'Нужна авторизация': 'You need to sign in',
  'Модель не отдала картинку. Попробуйте короче описать или чуть позже.':
    'The model gave no picture. Try a shorter description, or try a little later.',
  'Укажите два разных счёта и положительную сумму перевода.':
    'Name two different accounts and a positive amount to transfer.',
  'Перевод уже сохранён.': 'The transfer is already saved.',
  'Переведено {amount}: «{from}» → «{to}».': 'Transferred {amount}: “{from}” → “{to}”.',
  'Результат перевода неоднозначен. Проверьте журнал перед повтором.':
    'The result of the transfer is unclear. Check the journal before you repeat it.',
  'Перевод доступен только между денежными счетами этого пространства.':
    'Transfers work only between money accounts of this workspace.',
  'Выберите счета в одной валюте.': 'Choose accounts of the same currency.',
  'Укажите положительную сумму выплаты в рублях.': 'Give a positive amount to pay, in roubles.',
  'Укажите сумму выплаты в рублях; курс не угадываю.': 'Give the amount in roubles; I don’t guess exchange rates.',
  'Выберите существующий денежный долг.': 'Choose an existing money debt.',
  'Выберите денежную кассу для выплаты, а не счёт долга.': 'Choose a money account to pay from, not a debt.',
  'Результат выплаты неоднозначен. Проверьте журнал перед повтором.':
    'The result of the payment is unclear. Check the journal before you repeat it.',
  'Выплата {amount} руб. по долгу «{debt}» уже сохранена.':
    'The payment of {amount} RUB on the debt “{debt}” is already saved.',
  'Сумма превышает остаток долга или доступные деньги в кассе. Уточните сумму.':
    'The amount exceeds the rest of the debt or the money in the account. Check the amount.',
  'Выплачено {amount} руб. из «{account}»: долг «{debt}» уменьшен на ту же сумму.':
    'Paid {amount} RUB from “{account}”: the debt “{debt}” fell by the same amount.',
  'Некорректный идентификатор выплаты.': 'The payment has an invalid id.',
  'Не собрала операцию: нужна позиция с учёта и количество. Заглушку +1 не пишу.':
    'I could not make up the operation: it needs a recorded item and a quantity.',
  'Операция отменена': 'Operation cancelled',
  'Не нашла операцию для правки. Назови позицию или скажи «последнюю».':
    'I could not find the operation to change. Name the item, or say “the last one”.',
  'Запишите короткую заметку без паролей и секретов.': 'Write a short note without passwords or secrets.',
  'Заметка не сохранилась. Попробуйте ещё раз при подключении к сети.':
    'The note was not saved. Try again when you are online.',
  'Личная заметка не найдена или не удалена.': 'The personal note was not found or not deleted.',
  'Сервер не вернул точное количество.': 'The server gave no exact count.',
  'Уточните одного исполнителя из команды.': 'Name one assignee of the team.',
  'В выбранном журнале есть операции удалённых позиций. Их нельзя надёжно разделить на деньги и склад; запросите общий журнал за этот период.':
    'This journal holds operations of deleted items, which can’t be reliably split into money and stock. Ask for the whole journal of this period.',
  'Готово {succeeded}, с ошибками {failed}': '{succeeded} done, {failed} failed',
  'Нужно имя раздела.': 'The section needs a name.',
  'Не нашла раздел. Укажи id или точное имя из списка.':
    'The section was not found. Give its id or its exact name from the list.',
  'Нет полей для изменения раздела.': 'There is nothing to change in the section.',
  'Раздел обновлён': 'Section updated',
  'Уточните валюту суммы: «{unit}» не знаю.': 'Say which currency you mean: I don’t know “{unit}”.',
  'На счёте «{name}» только {have}': 'The account “{name}” holds only {have}',
  'Не нашла задачу для изменения. Уточните название как в списке.':
    'I could not find the task to change. Give its title as it stands in the list.',
  'Не вижу, что именно нужно перевести в другой статус.': 'I can’t see what should get another status.',
  'Уточни статус: к выполнению, в работе, на проверке, выполнено или отложено.':
    'Say which status: to do, in progress, in review, done or postponed.',
  'Для важной задачи сначала добавьте решение или вложение в её комментарии.':
    'An important task needs a solution or an attachment in its comments first.',
  'Уточни, что изменить в задаче.': 'Say what to change in the task.',
  'Укажите задачи для архива.': 'Name the tasks to archive.',
  'задача «{title}» создана без исполнителя: {reason}': 'task «{title}» created without an assignee: {reason}',
  'Добавляю позиции: {done} из {total}…': 'Adding items: {done} of {total}…',
  'Готово: добавлено позиций {n}: {list}.': 'Done. Items added: {n} ({list}).',
  'Уже есть на складе, остатки не изменены: {list}.': 'Already in the stock, quantities left as they were: {list}.',
  'В архиве задач: {n}': 'Tasks archived: {n}',
  'Активных задач не было': 'There were no active tasks',
  'Задача уже недоступна.': 'The task is no longer available.',
  'Не удалось проверить доказательство — задача не закрыта.':
    'The proof could not be checked, so the task was not closed.',
  'Уточните текст комментария (до 10 000 символов).': 'Give the text of the comment (up to 10,000 characters).',
  'Комментарий к «{title}» уже сохранён.': 'The comment on “{title}” is already saved.',
  'Комментарий не сохранился.': 'The comment was not saved.',
  'Комментарий к «{title}» сохранён.': 'The comment on “{title}” is saved.',
  'Статус «{name}»: {status}.': 'Status of “{name}”: {status}.',
  'срок «{name}»: {due}': 'due date of “{name}”: {due}',
  'задача «{name}» обновлена, срок: {due}': 'task “{name}” updated, due: {due}',
  'срок «{name}» убран': 'due date of “{name}” removed',
  'Новый статус: {status}.': 'New status: {status}.',
  'Исполнитель не состоит в этом пространстве.': 'The assignee does not belong to this workspace.',
  'Уточните исполнителя и действие: добавить, убрать или заменить.':
    'Name the assignee and say whether to add, remove or replace.',
  'Исполнители задачи «{title}» сохранены: {n}.': 'Assignees of the task “{title}” saved: {n}.',
  'Нет доступа к складу.': 'You have no access to the stock.',
  'Задача выполнена. Уточните, нужно ли сначала вернуть её в работу.':
    'The task is done. Say whether to reopen it first.',
  'Укажите товары и количество (до 50 позиций за раз).':
    'Name the goods and their quantities (up to 50 items at a time).',
  'Уточните, добавить, убрать или заменить товары.': 'Say whether to add, remove or replace the goods.',
  'Задача уже изменилась после первой попытки. Проверьте её состав перед новой правкой, чтобы не добавить товары повторно.':
    'The task has changed since the first try. Check its materials before another edit, so that nothing is added twice.',
  'Задача изменилась во время запроса. Прочитайте её заново и повторите правку.':
    'The task changed during the request. Read it again and repeat the edit.',
  'Состав задачи «{title}» сохранён. Остатки склада этим действием не меняются.':
    'The materials of the task “{title}” are saved. This does not change the stock.',
  'Денежный счёт нельзя добавить как товар задачи.': 'A money account can’t be a material of a task.',
  'Уточните количество «{name}».': 'Give the quantity of “{name}”.',
  'Неизвестная операция с товаром.': 'Unknown operation with the goods.',
  'Права участников меняет только владелец команды.': 'Only the team’s owner changes members’ rights.',
  'Меняйте отдельно право редактирования и список разделов — двумя действиями.':
    'Change the right to edit and the list of sections separately, in two actions.',
  'Укажите, разрешить или запретить редактирование.': 'Say whether to allow or forbid editing.',
  'Права участника сохранены.': 'The member’s rights are saved.',
  'Уточните полное имя участника: однозначное совпадение не найдено.':
    'Give the member’s full name: no single match was found.',
  'Имя и идентификатор участника не совпадают. Уточните получателя прав.':
    'The member’s name and id don’t match. Say who gets the rights.',
  'Уточните участника команды; права владельца здесь не изменяются.':
    'Name a member of the team; the owner’s rights are not changed here.',
  'Уточните разделы: задачи, склад и касса, документы, отчёты.':
    'Say which sections: tasks, stock and money, documents, reports.',
  'Уточните, добавить или убрать доступ.': 'Say whether to grant or remove access.',
  'Модель вернула неполные описания. Этот шаг не записан; оставшиеся позиции сохранены.':
    'The model returned incomplete descriptions. This step was not written; the remaining items are kept.',
  'Не все записи шага обработаны. Проверьте результат перед повтором.':
    'Not all records of the step were processed. Check the result before you repeat it.',
  'Обработано записей: {total}.': 'Records processed: {total}.',
  'Готово — всё применила.': 'Done: everything is applied.',
  '{step}/{steps}. Описываю {n} поз.': '{step}/{steps}. Describing {n} items',
  'Не все описания сохранились. Проверьте результат шага.':
    'Not all descriptions were saved. Check the result of the step.',
  'Готово — описания на месте.': 'Done: the descriptions are in place.',
  'Оставшиеся действия отменены.': 'The remaining actions were cancelled.',
  'Не удалось сохранить очередь на устройстве. Работа остановлена, чтобы не потерять оставшиеся действия.':
    'The queue could not be saved on this device. Work has stopped so that the remaining actions are not lost.',
  'Работа остановлена на шаге с ошибкой. Оставшиеся действия сохранены; проверьте результат этого шага перед повтором.':
    'Work stopped at a step that failed. The remaining actions are kept; check the result of that step before you repeat it.',
  'Сеть пропала — продолжу, как появится связь.': 'The network is gone. I will go on when it is back.',
  'исходное пространство': 'the original workspace',
  'Сначала переключитесь в пространство «{name}», для которого подготовлено действие.':
    'First switch to the workspace “{name}”, for which the action was prepared.',
  'Не удалось сохранить подтверждение. Проверьте подключение и повторите.':
    'The confirmation could not be saved. Check your connection and try again.',
  'Действие отклонено': 'Action declined',
  'В пространстве уже есть незавершённая работа. Проверьте её перед запуском новой.':
    'This workspace has unfinished work. Check it before you start more.',
  'Выполнено не всё: {error}': 'Not everything was done: {error}',
  'Действие выполнено, но результат не сохранился в истории. Не повторяйте операцию до проверки.':
    'The action is done, but its result was not saved in the history. Check before you repeat it.',
  'Действие выполнено. Не удалось сохранить текст результата в чате; проверьте запись перед повтором.':
    'The action is done. Its result could not be saved in the chat; check the record before you repeat it.',
  'Действие выполнено': 'Action done',
  'Некорректный остаток; итог не рассчитан.': 'A balance is invalid; the total was not calculated.',
  'В журнале есть некорректная сумма; итог не рассчитан.':
    'The journal holds an invalid amount; the total was not calculated.',
  'Уточните условия запроса: один из фильтров не поддерживается, поэтому я не буду его молча игнорировать.':
    'Rephrase the question: one of its filters is not supported, and I won’t silently ignore it.',
  'Уточните статус задачи: к выполнению, в работе, на проверке, выполнено, отложено, ожидает подтверждения.':
    'Say which task status: to do, in progress, in review, done, postponed, awaiting confirmation.',
  'Уточните исключаемые статусы.': 'Say which statuses to leave out.',
  'Фильтр исполнителя доступен только для задач.': 'Only tasks can be filtered by assignee.',
  'Исключение статусов доступно только для задач.': 'Statuses can be left out only for tasks.',
  'Статус поддержан только для задач.': 'Only tasks can be filtered by status.',
  'Уточните исполнителя.': 'Say which assignee.',
  'Уточните тип операции.': 'Say which type of operation.',
  'Уточните типы операций.': 'Say which types of operations.',
  'Укажите один фильтр типов операций.': 'Give one filter of operation types.',
  'Укажите позицию или кассу для поиска операций.': 'Name the item or account whose operations you want.',
  'Тип операции применим только к журналу.': 'Only the journal can be filtered by operation type.',
  'Уточните раздел для поиска.': 'Say in which section to search.',
  'Для этого раздела доступны подсчёт и список; суммы считаются по операциям или остаткам позиций.':
    'This section can be counted and listed; sums are made over operations or balances.',
  'Уточните тип: деньги, склад или долги.': 'Say which kind: money, stock or debts.',
  'Уточните, по какой дате считать.': 'Say by which date to count.',
  'Укажите точные границы периода с часовым поясом.': 'Give the exact bounds of the period, with a time zone.',
  'Конец периода должен быть позже начала.': 'The period must end after it begins.',
  'Остатки отражают текущее состояние. Для остатков на дату запросите складской отчёт, для движений за период — журнал операций.':
    'Balances show the present state. For balances on a date ask for a stock report, for movements in a period ask for the journal.',

  // The chat on a task's card
  'Сначала ответьте на предложение Dudov': 'Answer Doroz’s proposal first',
  'У вас нет прав для отправки сообщений': 'You may not send messages here',
  'Спросите Dirud...': 'Ask Doroz...',
  Обсуждение: 'Discussion',
  'Только просмотр — у вас нет прав на обсуждение': 'View only: you may not take part in the discussion',
  'Здравствуйте! Я Duroz. Рассматриваю задачу «{title}». Чем могу помочь?':
    'Hello! I am Doroz, and I am looking at the task “{title}”. How can I help?',
  'Неизвестный статус задачи.': 'Unknown task status.',
  'Сначала добавьте решение или вложение в комментарии задачи.':
    'First add a solution or an attachment to the task’s comments.',
  'Требуются права на редактирование': 'The right to edit is required',
  'Статус задачи не изменён. Проверьте доступ и подключение.':
    'The task’s status was not changed. Check your access and connection.',
  'Задача не изменена. Проверьте доступ и подключение.': 'The task was not changed. Check your access and connection.',
  'Задача обновлена, но исполнитель не изменён.': 'The task was updated, but its assignee was not changed.',
};
