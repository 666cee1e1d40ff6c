/** Why the backend refused a request, as its procedures and functions say it. */
export const EN_REFUSALS: Record<string, string> = {
  'Войдите в аккаунт.': 'Sign in to your account.',
  'Недостаточно прав.': 'You do not have the rights to do this.',
  'Сервер сейчас недоступен. Попробуйте ещё раз.': 'The server is not available right now. Try again.',
  'Текст слишком длинный. Сократите его или приложите файлом.':
    'The text is too long. Shorten it or attach it as a file.',

  'Так зовут помощника. Назовите себя иначе.': 'That is the name of the assistant. Choose another one.',
  'Так зовут помощника. Назовите пространство иначе.':
    'That is the name of the assistant. Choose another name for the workspace.',

  // Workspaces
  'Не выбрано пространство.': 'No workspace is selected.',
  'У вас нет доступа к этому пространству.': 'You do not have access to this workspace.',
  'В этом пространстве вы можете только смотреть.': 'You can only view this workspace.',
  'В личном пространстве нет участников.': 'A personal workspace has no members.',
  'Вы состоите в 3 командах, это предел.': 'You are in 3 teams, which is the limit.',
  'Этот человек состоит в 3 командах, это предел.': 'This person is in 3 teams, which is the limit.',
  'Это может только владелец пространства.': 'Only the owner of the workspace can do this.',
  'Долг уже погашен частично. Обновите данные перед оплатой.':
    'Part of the debt is already paid. Refresh before paying.',
  'Товар не может стать счётом или долгом, а счёт и долг — товаром.':
    'Goods cannot become an account or a debt, nor an account or a debt goods.',
  'Этого пространства больше нет.': 'This workspace no longer exists.',
  'Выберите семью или команду.': 'Choose a family or a team.',
  'Название пространства: не больше 80 символов.': 'The name of a workspace can have up to 80 characters.',
  'Описание пространства: не больше 500 символов.': 'The description of a workspace can have up to 500 characters.',
  'Не удалось создать код пространства. Повторите.': 'Could not create the code of the workspace. Try again.',
  'Загрузите картинку с устройства.': 'Upload the picture from your device.',
  'Загрузите картинку в папку этого пространства.': 'Upload the picture to the folder of this workspace.',
  'Такой валюты учёта нет.': 'There is no such currency.',
  'Код есть только у семьи и команды.': 'Only a family or a team has a code.',
  'Сначала создайте семью или команду в профиле.': 'Create a family or a team in your profile first.',

  // Invitations and requests to join
  'К сообщению можно приложить до 40 файлов.': 'A message takes up to 40 files.',
  'Слишком много данных за один раз. Выберите меньше записей.': 'Too much data at once. Choose fewer records.',
  'Слишком много данных сразу. Дождитесь, пока дойдут прежние.':
    'Too much data at once. Wait until the earlier data has arrived.',
  'На сервере закончилось место. Сообщите его владельцу.': 'The server has run out of room. Tell its owner.',
  'Слишком много неверных кодов. Проверьте код и попробуйте позже.':
    'Too many wrong codes. Check the code and try again later.',
  'Вы уже спрашивали и не получили согласия. Повторите позже.':
    'You have asked before and were not accepted. Try again later.',
  'Под сообщением уже много разных реакций. Выберите одну из них.':
    'The message has many different reactions already. Choose one of them.',
  'Вы звоните этому человеку слишком часто. Подождите немного.':
    'You are calling this person too often. Wait a little.',
  'Человек с таким кодом не найден.': 'Nobody has this code.',
  'Нельзя пригласить себя.': 'You cannot invite yourself.',
  'Этот человек уже в вашей команде.': 'This person is already in your team.',
  'Этого человека нет в команде.': 'This person is not in the team.',
  'Приглашение ожидает ответа.': 'The invitation is waiting for an answer.',
  'Приглашение больше не действует.': 'The invitation is no longer valid.',
  'Этот человек подал заявку. Примите её в списке заявок.':
    'This person has asked to join. Accept the request in the list of requests.',
  'Этот человек запретил приглашения в команды.': 'This person does not accept invitations to teams.',
  'Пространство с таким кодом не найдено.': 'No workspace has this code.',
  'Нельзя подать заявку в свою команду.': 'You cannot ask to join your own team.',
  'Вы уже в этом пространстве, или ваша заявка уже отправлена.':
    'You are already in this workspace, or your request has already been sent.',
  'Заявка уже рассмотрена.': 'The request has already been answered.',

  // Tasks
  'Назначать можно только задачи.': 'Only tasks can be assigned.',
  'Задача недоступна в этом пространстве.': 'The task is not available in this workspace.',
  'Повторить можно после отказа или неудачи.': 'A task can be assigned again after it was declined or not completed.',
  'Вы не назначены на эту задачу.': 'This task is not assigned to you.',
  'Вы уже ответили на это назначение.': 'You have already answered this assignment.',
  'Вы уже отчитались по этой задаче.': 'You have already reported on this task.',
  'Итог бывает «выполнено» или «не получилось».': 'The result is either “done” or “not completed”.',
  'Причина: не больше 200 символов.': 'The reason can have up to 200 characters.',
  'Уточните, откуда и куда идёт «{name}».': 'Say where “{name}” comes from and where it goes.',
  'Задача ждёт материалов': 'A task is waiting for materials',
  '«{title}» не закрыта. Не хватает: {items}': '“{title}” is not closed. Missing: {items}',
  '«{title}» не закрыта. Не указано, откуда и куда: {items}':
    '“{title}” is not closed. It does not say from where and to where these go: {items}',
  'У задачи нет исполнителей.': 'The task has no assignees.',
  'Такого действия с задачей нет.': 'There is no such action for a task.',
  'Выберите приоритет.': 'Choose a priority.',
  'Выберите от 1 до 100 задач.': 'Choose 1 to 100 tasks.',
  'Так можно сообщать только о задачах.': 'Only tasks can be announced this way.',

  // Stock and documents
  'Неизвестный список склада.': 'There is no such stock list.',
  'Сначала переместите содержимое папки.': 'Move the contents of the folder first.',

  // Chats and calls
  'Сообщение повреждено. Напишите его ещё раз.': 'The message is damaged. Write it again.',
  'В одном сообщении может быть до 500 файлов. Отправьте остальные следующим.':
    'One message can have up to 500 files. Send the others in the next one.',
  'Эту карточку можно только обновить.': 'This card can only be updated.',
  'Чат с самим собой открыть нельзя.': 'You cannot open a chat with yourself.',
  'Удалить можно только личный чат.': 'Only a direct chat can be deleted.',
  'Сообщение удалено.': 'The message was deleted.',
  'Выберите реакцию.': 'Choose a reaction.',
  'Это вложение нельзя открыть.': 'This attachment cannot be opened.',
  'Это вложение ещё не открывали.': 'This attachment has not been opened yet.',
  'Неизвестный вид звонка.': 'There is no such kind of call.',
  'Звонок не записан: проверьте его данные.': 'The call was not recorded. Check its data.',
  'Войдите в аккаунт, чтобы позвонить.': 'Sign in to make a call.',

  // The assistant
  'Войдите в аккаунт, чтобы говорить с помощником.': 'Sign in to talk to the assistant.',
  'Войдите в аккаунт, чтобы надиктовать сообщение.': 'Sign in to dictate a message.',
  'Войдите в аккаунт, чтобы получить картинку.': 'Sign in to get a picture.',
  'Речь не распозналась. Попробуйте ещё раз.': 'The speech was not recognised. Try again.',
  'Запись слишком длинная.': 'The recording is too long.',
  'В запросе нет записи.': 'The request has no recording.',
  'Такой фоновой работы нет.': 'There is no such background job.',
  'Это запрос другого человека.': 'This is another person’s request.',
  'Языковая модель на сервере не настроена.': 'The server has no language model set up.',
  'Вы загрузили очень много файлов. Продолжите через час или завтра.':
    'You have uploaded a great many files. Go on in an hour or tomorrow.',
  'Вы надиктовали очень много сообщений. Продолжите через час или завтра.':
    'You have dictated a great many messages. Go on in an hour or tomorrow.',
  'Сообщение с файлами слишком большое.': 'The message with its files is too large.',
  'Сообщение пустое.': 'The message is empty.',
  'Запрос повреждён.': 'The request is damaged.',
  'Опишите картинку короче.': 'Describe the picture in fewer words.',
};
