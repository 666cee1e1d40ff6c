-- Notices write «12 500,50 ₽», as all screens do.

create or replace function public.written_quantity(p_quantity numeric) returns text
  language sql
  immutable
  set search_path = ''
as $$
  select case when abs(p_quantity) < 10000 then whole else regexp_replace(whole, '(?<=\d)(?=(\d{3})+$)', U&'\00A0', 'g') end
    || coalesce(',' || nullif(fraction, ''), '')
  from (select trim_scale(round(p_quantity, 6))::text as figure) written,
    lateral (select split_part(figure, '.', 1) as whole, split_part(figure, '.', 2) as fraction) parts;
$$;

create function public.written_roubles(p_amount numeric) returns text
  language sql
  immutable
  set search_path = ''
as $$
  -- Half a rouble is «,50».
  select regexp_replace(public.written_quantity(round(p_amount, 2)), ',(\d)$', ',\10') || ' ₽';
$$;

create or replace function public.tell_movement() returns trigger
  language plpgsql
  security definer
  set search_path = ''
as $$
declare
  item public.assets;
begin
  if not exists (select from public.workspaces where id = new.workspace_id and type = 'team') then return null; end if;
  select * into item from public.assets where id = new.asset_id;
  perform public.notify_people(
    array(select public.people_of(new.workspace_id, 'resources')),
    'inventory_created', 'inventory_event', new.id, new.workspace_id,
    case new.event_type
      when 'received' then 'Приход' when 'issued' then 'Выдача' when 'transferred' then 'Перемещение'
      when 'written_off' then 'Списание' when 'consumed' then 'Расход' else 'Движение'
    end,
    format(
      '%s, %s · %s',
      coalesce(item.name, new.asset_name, 'Позиция'),
      -- Money is kept in roubles, whatever the unit of the account.
      case when item.kind <> 'goods' then public.written_roubles(abs(new.quantity_change))
        else concat_ws(' ', public.written_quantity(abs(new.quantity_change)), item.unit)
      end,
      public.shown_name(new.user_id)
    ),
    new.user_id
  );
  return null;
end
$$;
