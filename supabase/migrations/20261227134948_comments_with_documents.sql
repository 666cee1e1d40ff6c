-- A comment keeps what its documents say, up to 32 kB for each: thirty of them still go through.
drop trigger limit_new_attachments on public.comments;
drop trigger limit_attachments on public.comments;
create trigger limit_new_attachments before insert on public.comments for each row
  when (pg_column_size(new.attachments) > 1000000) execute function public.refuse_long_text();
