-- Devices say when a movement was made, and Postgres takes times such as "infinity". Lists are read by days of four-digit
-- years, so a movement of any other changed the balance and was seen by nobody.
-- Not valid: what is stored already must not hold up an update of the server.
alter table public.inventory_events add constraint movement_of_a_listed_day
  check (created_at >= '0001-01-01Z' and created_at < '10000-01-01Z') not valid;
