/** Why a record could not be read, saved or sent, and what the chips of tasks say. */
export const EN_RECORDS: Record<string, string> = {
  'В списке должно быть не больше 100 непустых пунктов.': 'The list may have up to 100 items, none of them empty.',
  'Ваш ответ принят': 'Your report is in',
  'Войдите, чтобы сохранить изменения.': 'Sign in to save your changes.',
  Вывод: 'Conclusion',
  'Действия с проблемами отключены.': 'Problem records are switched off.',
  'Для повторения укажите первый срок.': 'Set the first due date of the repetition.',
  'Для связанной финансовой операции нужно подключение к сети.': 'A transfer needs a network connection.',
  'Ждёт ответа': 'Awaiting reply',
  'Завершаем ресурсы': 'Recording materials',
  Завершено: 'Completed',
  Завершить: 'Complete',
  'Задача не может зависеть от самой себя.': 'A task can’t depend on itself.',
  'Запись не найдена — уточните, что нужно изменить.': 'Record not found. Check what should be changed.',
  'Запись не сохранилась.': 'The record was not saved.',
  'Запись недоступна или удалена.': 'The record is gone or closed to you.',
  'Интервал повторения: от 1 до 365.': 'Repeat every 1 to 365.',
  'Исполнители уже изменены. Проверьте назначение в карточке задачи.':
    'The assignees have changed meanwhile. Check them in the task.',
  Исполнитель: 'Assignee',
  'Карточка изменилась или больше недоступна. Ваш ввод сохранён в форме. Откройте карточку заново, чтобы увидеть актуальные данные.':
    'This card has changed or is no longer available. Your input is kept in the form. Open the card again to see the current data.',
  'Конец повторения не может быть раньше первого срока.': 'The repetition can’t end before the first due date.',
  'Конфликт: пока вы были офлайн, кто-то уже изменил эту запись. Серверная версия сохранена.':
    'Conflict: somebody changed this record while you were offline. The server’s version was kept.',
  'Не выполнено': 'Not completed',
  'Не решено': 'Unresolved',
  'Не удалось определить пространство карточки.': 'The workspace of this card is unknown.',
  'Не удалось отправить в команду. Попробуйте ещё раз.': 'Could not send it to the team. Try again.',
  'Не удалось проверить исполнителей задачи.': 'Could not check the assignees of the task.',
  'Некорректный список пунктов': 'This is no valid checklist',
  'Нельзя изменять принадлежность карточки.': 'A card can’t move to another workspace.',
  'Нет полей для изменения операции.': 'Nothing to change in this movement.',
  'Нужна сеть, чтобы отправить в команду.': 'Sending it to the team needs a network.',
  'Обновите карточку перед сохранением.': 'Reload the card before saving.',
  'Операция не изменилась: её удалили, или у вас нет на это прав.':
    'The movement was not changed: it is deleted, or you may not change it.',
  'Операция не удалилась: её уже нет, или у вас нет на это прав.':
    'The movement was not deleted: it is gone already, or you may not delete it.',
  'Отменить операцию можно после восстановления связи.': 'A movement can be cancelled once you are online again.',
  'Очередь не на этом устройстве — подтвердите там, где правили офлайн.':
    'The edit is on another device. Confirm it where it was made offline.',
  'Такая запись уже есть.': 'Such a record already exists.',
  'Ошибка синхронизации': 'Synchronisation failed',
  'Позиция не удалена — проверьте доступ или обновите склад.':
    'The item was not deleted. Check your access or reload the stock.',
  'Позиция недоступна или удалена.': 'The item is gone or closed to you.',
  'Раздел не обновился — проверьте имя.': 'The section was not changed. Check its name.',
  'Раздел с таким именем уже существует. Переименуйте локальный раздел перед повторной отправкой.':
    'A section of this name exists already. Rename yours before it is sent again.',
  'Ресурс не обновился — проверьте id или права.': 'The item was not changed. Check its id or your access.',
  'Сервер не вернул данные учёта.': 'The server returned no records.',
  'Сервер не вернул записи. Неполный список не выдаю за полный.':
    'The server returned no records. An incomplete list is not shown as complete.',
  'Сервер не подтвердил все части операции. Обновите учёт перед повтором.':
    'The server did not confirm every part of the operation. Reload the books before you repeat it.',
  'Сервер не подтвердил изменение: запись недоступна или удалена.':
    'The server did not confirm the change: the record is gone or closed to you.',
  'Сервер не подтвердил удаление: запись недоступна или уже удалена.':
    'The server did not confirm the deletion: the record is closed to you or already gone.',
  'Список изменился во время чтения. Повторите запрос.': 'The list changed while it was read. Try again.',
  'Строка удалена на сервере — локальное изменение отменено.':
    'The record was deleted on the server, so your change was dropped.',
  'Укажите длительность от 0 до 168 часов.': 'Enter a duration of up to 168 hours.',
  'Укажите пространство и операции.': 'Name the workspace and the movements.',
  'Укажите текст каждого пункта': 'Enter a text for each item',
  'Уточни количество для операции.': 'Which quantity?',
  'Уточни название новой позиции.': 'What is the new item called?',
  'Уточни позицию склада для операции.': 'Which item?',
  'Уточни тип операции: приход, выдача, перемещение или списание.':
    'Which movement: receipt, issue, transfer or write-off?',
  'Уточните длительность задачи': 'Check the duration of the task',
  'Уточните период повторения': 'Check the repetition',
  'Уточните предшествующие задачи': 'Check the tasks that come first',
  '{done} из {total}': '{done} of {total}',

  'Куда или кому выдать «{name}»?': 'Who gets “{name}”, or where does it go?',
  'Куда принять «{name}»?': 'Where should “{name}” be put?',
  'Не нашла «{name}» на складе': 'There is no “{name}” in stock',
  'Откуда выдаём «{name}» и куда/кому передаём?': 'Where does “{name}” come from, and who gets it?',
  'Откуда выдаём «{name}»?': 'Where does “{name}” come from?',
  'Откуда и куда переместить «{name}»? Места должны отличаться.':
    'From where and to where is “{name}” moved? The places must differ.',
  'Откуда переместить «{name}» и куда?': 'From where and to where is “{name}” moved?',
  'Откуда списать «{name}»?': 'From which place is “{name}” written off?',
  'Укажи причину списания «{name}».': 'Why is “{name}” written off?',
  'Уточни количество для «{name}».': 'How much of “{name}”?',
  'Перевод денег': 'Money transfer',
  'Удалить из памяти': 'Remove from memory',
  'Последние операции': 'Latest operations',
};
