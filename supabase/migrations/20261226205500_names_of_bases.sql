-- The name of a base is typed anew for each exchange by files. Another spelling of it, such as a Latin C in «1С», must not
-- pass for another base, in which every record would be new.

create function public.base_name_key(p_name text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select translate(
    lower(regexp_replace(public.exchange_text(p_name), '\s+', ' ', 'g')), 'abcehkmoptxyё', 'авсенкмортхуе'
  );
$$;

alter function public.team_exchange rename to exchange_with_base;

create function public.team_exchange(
  p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_mode text,
  p_rows jsonb default null, p_token text default null, p_request_id uuid default null
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  known_name text;
begin
  select source into known_name from public.exchange_links
  where workspace_id = p_workspace_id and provider = p_provider
    and public.base_name_key(source) = public.base_name_key(p_source)
  order by source = public.exchange_text(p_source) desc limit 1;
  return public.exchange_with_base(
    p_workspace_id, p_provider, coalesce(known_name, p_source), p_entity, p_mode, p_rows, p_token, p_request_id
  );
end
$$;

revoke execute on function public.base_name_key, public.exchange_with_base, public.team_exchange
  from public, anon, authenticated;
grant execute on function public.team_exchange to authenticated;
