-- A kind of notice that the application does not know would be stored and never seen. Older rows stay as they are.
alter table public.notifications add constraint notifications_type_check check (type in (
  'task', 'task_assigned', 'assignment_nudge', 'assignment_escalation', 'assignment_accepted', 'assignment_declined',
  'inventory_created', 'direct_message', 'team_chat_message', 'chat_invite', 'team_invite', 'team_application',
  'chat_invite_accepted', 'problem_assigned', 'dm_call', 'app_update'
)) not valid;
