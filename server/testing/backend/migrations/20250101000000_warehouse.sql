-- A small backend of the platform's form, for tests of the server itself.
alter default privileges in schema public grant all on tables to anon, authenticated, service_role;
alter default privileges in schema public grant all on sequences to anon, authenticated, service_role;

create table public.goods (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null default auth.uid() references auth.users on delete cascade,
  code text unique,
  name text not null,
  quantity numeric not null default 0,
  sold boolean,
  tags text[],
  details jsonb not null default '{}',
  created_at timestamptz not null default clock_timestamp()
);
alter table public.goods enable row level security;
create policy "people see their goods" on public.goods for select to authenticated using (owner_id = auth.uid());
create policy "people add goods" on public.goods for insert to authenticated with check (owner_id = auth.uid());
create policy "people change their goods" on public.goods for update to authenticated using (owner_id = auth.uid());
create policy "people delete their goods" on public.goods for delete to authenticated using (owner_id = auth.uid());

-- Only the server reads it.
create table public.ledger (id int primary key, amount numeric);
revoke all on public.ledger from anon, authenticated;

create function public.missing_entries(p_ids int[]) returns setof int language sql stable as
$$ select unnest(p_ids) except select id from public.ledger $$;

create function public.total_quantity(p_minimum numeric default 0) returns numeric language sql stable as
$$ select coalesce(sum(quantity), 0) from public.goods where quantity >= p_minimum $$;

create function public.goods_named(p_name text) returns setof public.goods language sql stable as
$$ select * from public.goods where name ilike p_name || '%' order by name $$;

create function public.describe_goods(p_id uuid) returns jsonb language sql stable as
$$ select jsonb_build_object('name', name, 'price', 12.50) from public.goods where id = p_id $$;

create function public.names_and_codes() returns table (name text, code text) language sql stable as
$$ select name, code from public.goods order by name $$;

create function public.rename_goods(p_id uuid, p_name text) returns void language plpgsql as $$
begin
  if p_name = '' then raise exception 'Назовите товар.'; end if;
  update public.goods set name = p_name where id = p_id;
end $$;

-- Everybody who is signed in sees it, live as well.
create table public.announcements (id int primary key, text text not null);
alter table public.announcements enable row level security;
alter table public.announcements replica identity full;
create policy "people see announcements" on public.announcements for select to authenticated using (true);
alter publication supabase_realtime add table public.announcements;
