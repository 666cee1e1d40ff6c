/**
 * Supplies the English wording for notifications, from the inbox and stored notices to the
 * permission prompt, device registration and the profile card, keyed by the full Russian text.
 * With no type annotation, TypeScript infers the exact set of keys, so keyof typeof EN_PUSH lists
 * them and renaming a key changes that type. Keys match as whole strings: the short “could not
 * open the chat” key and the longer one that asks for another try are separate entries with
 * separate translations. The prompt tells people to press “Allow”, which is also the value under
 * Разрешить, so those two must be reworded together. The join request needs both {name} and
 * {space} kept in its value.
 */
export const EN_PUSH = {
  // The inbox
  Уведомления: 'Notifications',
  'Нет уведомлений': 'No notifications',
  'Прочитать все': 'Mark all as read',
  'Некуда принять': 'Nothing to accept',
  'В уведомлении нет приглашения.': 'The notification holds no invitation.',
  Принято: 'Accepted',
  Отклонено: 'Declined',
  'Не удалось принять': 'Could not accept',
  'Не удалось отклонить': 'Could not decline',
  'Не удалось открыть чат': 'Could not open the chat',
  'Не удалось открыть чат. Повторите переход.': 'Could not open the chat. Please try again.',

  // Stored notices
  'Ответьте на назначение': 'Please answer the assignment',
  'Нет ответа на назначение': 'No answer to an assignment',
  'Задача принята': 'Task accepted',
  'Приглашение принято': 'Invitation accepted',
  'Отказ от задачи': 'Task declined',
  'Исполнитель отчитался': 'An assignee has reported',
  Движение: 'Movement',
  'Приглашение в пространство': 'Invitation to a workspace',
  'Заявка в пространство': 'Request to join a workspace',
  '{name} хочет вступить в «{space}»': '{name} would like to join “{space}”',
  'Приглашает в личный чат': 'Invites you to a private chat',

  // The permission prompt
  'Разрешите уведомления и звонки': 'Allow notifications and calls',
  'Без разрешения Duroz не разбудит телефон на входящий. Нажмите «Разрешить».':
    'Without permission Doroz can’t wake your phone for an incoming call. Press “Allow”.',
  'Duroz не может звонить без уведомлений': 'Doroz can’t ring without notifications',
  'Включите уведомления для Dudov в настройках телефона — иначе входящий не разбудит экран.':
    'Turn on notifications for Doroz in your phone’s settings, or an incoming call won’t wake the screen.',
  'Нажмите на значок слева от адреса страницы, откройте настройки сайта и разрешите уведомления.':
    'Press the icon to the left of the page’s address, open the site settings and allow notifications.',
  'Откройте в настройках устройства раздел «Уведомления», найдите там Duroz и разрешите их.':
    'Open “Notifications” in your device’s settings, find Doroz there and allow them.',
  'Проверить ещё раз': 'Check again',
  'Уведомления всё ещё запрещены': 'Notifications are still blocked',
  'Звонки на блокировке': 'Lock-screen calls',
  'Разрешите Duroz полноэкранные уведомления, чтобы входящий звонок открывался поверх заблокированного экрана.':
    'Allow full-screen notifications for Doroz so that an incoming call opens over the locked screen.',
  Разрешить: 'Allow',
  'Открыть настройки': 'Open settings',
  'Открываем…': 'Opening…',
  Позже: 'Later',
  'Не удалось включить уведомления': 'Could not turn notifications on',

  // Registration
  'Сообщения Duroz': 'Doroz messages',
  'Чаты, задачи и приглашения': 'Chats, tasks and invitations',
  'Звонки Duroz': 'Doroz calls',
  'Входящие звонки': 'Incoming calls',
  'Чтобы получать уведомления на iPhone, добавь Dirud на Home Screen и открой с иконки.':
    'To get notifications on an iPhone, add Doroz to the Home Screen and open it from there.',
  'Push недоступен на этом устройстве': 'Push is not available on this device',
  'Служба уведомлений ещё не готова. Обновите приложение и повторите попытку.':
    'The notification service is not ready yet. Reload the app and try again.',
  'Разрешение не выдано': 'Permission was not granted',
  'Разрешение на уведомления не выдано': 'Permission for notifications was not granted',
  'Не удалось подписаться на уведомления': 'Could not subscribe to notifications',
  'Не удалось сохранить подписку': 'Could not save the subscription',
  'Не удалось отключить подписку устройства.': 'Could not end this device’s subscription.',
  'FCM-токен не получен. Проверь Google Play Services и SHA-1 в Firebase.':
    'No FCM token was received. Check Google Play Services and the SHA-1 in Firebase.',

  // The card in the profile
  'Уведомления о сообщениях': 'Message notifications',
  Включить: 'Turn on',
  'Уведомления включены': 'Notifications are on',
  'Уведомления отключены': 'Notifications are off',
  'Не удалось изменить настройку уведомлений': 'Could not change the notification setting',
  'Звонки на блокировке разрешены': 'Lock-screen calls are allowed',
  'Уведомления и микрофон для звонков включены': 'Notifications and the microphone for calls are on',
  'В настройках включите полноэкранные уведомления для Dudov':
    'Turn on full-screen notifications for Doroz in the settings',
  'Нужен доступ к микрофону, иначе после «Ответить» звонок не откроется':
    'Microphone access is needed, or the call won’t open after “Answer”',
};
