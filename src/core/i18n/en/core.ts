/** Accounts, spaces, errors, files and chat keys. */
export const EN_CORE: Record<string, string> = {
  'У вас нет доступа к этому действию.': 'You have no access to this action.',
  'Не нашла такую запись в этом пространстве.': 'I found no such record in this workspace.',
  'Не найден микрофон или камера.': 'No microphone or camera was found.',
  'Соединение прервалось. Проверьте результат в приложении перед повтором операции.':
    'The connection was lost. Check the result in the app before you repeat the operation.',
  'Запись изменилась в другой сессии. Обновить данные?': 'The record was changed in another session. Refresh the data?',
  'У вас нет права на это действие в текущей команде. Владелец может открыть нужный раздел или включить редактирование.':
    'You have no right to do this in the current team. The owner can open the section or allow editing.',
  'Не получилось выполнить действие. Попробуйте ещё раз': 'The action did not work. Try again',
  'На устройстве закончилось место. Освободите его и попробуйте ещё раз':
    'The storage of this device is full. Free some of it and try again',
  'Запрос прервался. Попробуйте ещё раз': 'The request was interrupted. Try again',
  'Не поняла дату. Напишите срок как 28.08.2026 или «завтра».':
    'I did not understand the date. Write it as 28.08.2026 or “tomorrow”.',
  'Не получилось сохранить запись. Повтори ещё раз.': 'The record could not be saved. Try again.',
  'Сессия истекла — войдите снова': 'Your session has expired — sign in again',
  'Файл слишком большой': 'The file is too large',
  'Этот тип файла сейчас нельзя загрузить': 'Files of this type can’t be uploaded',
  'Не удалось сохранить файл': 'The file could not be saved',
  'Не удалось расшифровать переписку. Нажмите «Попробовать снова».':
    'The conversation could not be decrypted. Press “Try again”.',
  'Ключ на этом устройстве не подошёл. Войдите паролем ещё раз.':
    'The key on this device does not fit. Sign in with your password again.',
  'Не удалось получить ключ чата. Откройте чат ещё раз.': 'The chat’s key could not be fetched. Open the chat again.',
  'Нет сети — изменения не отправлены. Сохраните их, когда появится связь.':
    'You are offline — the changes were not sent. Save them when you are back online.',
  'Нет сети — сообщение не отправлено': 'Offline — the message was not sent',

  'Укажите электронную почту.': 'Enter your email address.',
  'Проверьте адрес почты: он похож на имя@компания.ru.': 'Check the email address: it looks like name@company.com.',
  'Это ваш нынешний адрес. Укажите другой.': 'This is your present address. Enter another one.',
  'Введите пароль.': 'Enter your password.',
  'Пароль слишком короткий: нужно не менее 6 символов.': 'The password is too short: at least 6 characters are needed.',
  'Укажите имя и фамилию.': 'Enter your full name.',
  'Введите код из письма.': 'Enter the code from the email.',
  'В коде должно быть 6 цифр.': 'The code has 6 digits.',
  'Неверная почта или пароль.': 'Wrong email or password.',
  'Почта ещё не подтверждена. Введите код из письма.':
    'Your email is not confirmed yet. Enter the code from the email.',
  'Слишком много попыток. Подождите несколько минут и попробуйте снова.':
    'Too many attempts. Wait a few minutes and try again.',
  'Новый пароль должен отличаться от прежнего.': 'The new password must differ from the old one.',
  'Эта почта уже занята другим аккаунтом.': 'Another account already uses this email.',
  'Нет связи с сервером. Проверьте интернет и попробуйте ещё раз.':
    'The server can’t be reached. Check your connection and try again.',
  'Ссылка пришла на {address}, а вы вошли в другой аккаунт. Выйдите из него и перейдите по ссылке ещё раз или откройте её в другом браузере.':
    'The link was sent to {address}, and you are signed in to another account. Sign out and follow the link again, or open it in another browser.',
  'Письмо уже отправлено. Следующее можно попросить через минуту.':
    'The email has been sent. You can ask for another one in a minute.',
  'Письмо уже отправлено. Следующее можно попросить через {n} с.':
    'The email has been sent. You can ask for another one in {n} s.',
  'Не удалось войти.': 'Sign-in failed.',
  'Не удалось войти через Google.': 'Sign-in with Google failed.',
  'Не удалось зарегистрироваться.': 'Sign-up failed.',
  'Неверный или устаревший код подтверждения.': 'The confirmation code is wrong or has expired.',
  'Не удалось подтвердить ссылку из письма. Запросите письмо ещё раз.':
    'The link from the email could not be confirmed. Ask for the email again.',
  'Не удалось отправить письмо ещё раз.': 'The email could not be sent again.',
  'Не удалось отправить письмо.': 'The email could not be sent.',
  'Не удалось сменить почту.': 'The email could not be changed.',
  'Не удалось удалить аккаунт.': 'The account could not be deleted.',
  'Неверный пароль.': 'Wrong password.',
  'Сессия не найдена. Войдите снова.': 'No session was found. Sign in again.',

  'Нет пространства для загрузки файла': 'There is no workspace to upload the file to',
  'Изменение не сохранилось: запись уже удалена или вам недоступна.':
    'The change was not saved: the record is deleted or not open to you.',
  Задачи: 'Tasks',
  Материалы: 'Materials',
  Документы: 'Documents',
  Отчётность: 'Reports',

  'Нужно изображение': 'An image is needed',
  'Файл больше 3 МБ': 'The file is larger than 3 MB',
  Участник: 'Member',
  '{n} участник': '{n} member',
  '{n} участников': '{n} members',
  '{name} в сети': '{name} is online',
  '{a} и {b} в сети': '{a} and {b} are online',
  '{n} в сети': '{n} online',
  '{n} человек': '{n} people',
};
