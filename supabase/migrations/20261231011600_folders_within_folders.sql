-- Each new folder was compared with all documents of the space once for every folder above it: a thousand within each
-- other held the embedded database for two minutes. Nobody finds anything below a hundred.
CREATE OR REPLACE FUNCTION public.check_folder()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  above uuid := new.parent_id;
begin
  if new.parent_id = new.id then raise exception 'Нельзя положить документ в самого себя.'; end if;
  perform public.lock_folders(new.workspace_id);
  if not exists (
    select from public.documents
    where id = new.parent_id and workspace_id = new.workspace_id and (is_folder or format = 'folder')
      and not is_archived
  ) then
    raise exception 'Выберите папку этого пространства';
  end if;
  for depth in 1..100 loop
    select parent_id into above from public.documents where id = above;
    if above is null then return new; end if;
    if above = new.id then raise exception 'Нельзя положить документ в самого себя.'; end if;
  end loop;
  raise exception 'Папки вложены друг в друга слишком глубоко.';
end
$function$;
