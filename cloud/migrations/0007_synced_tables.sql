-- One procedure makes a table a synced one, and a pull that asks for fewer rows gets a shorter answer.

-- The tables that sync may name, with their natural keys.
create table private.synced_tables (name text primary key, key text[] not null);
insert into private.synced_tables select name, key from private.sync_tables();
alter table private.synced_tables enable row level security, force row level security;
create policy every_row on private.synced_tables for select to authenticated using (true);
grant select on private.synced_tables to authenticated;

create or replace function private.sync_tables() returns table (name text, key text[])
language sql stable set search_path = '' as $$ select name, key from private.synced_tables $$;

-- For a new table with the application's columns, none of them NOT NULL. The rest comes from here: whose a row is, its
-- stamps, key, index, rights and size limit.
create procedure private.add_synced_table(name text, key text[])
language plpgsql set search_path = '' as $$
begin
  execute format(
    'alter table public.%1$I
       add user_id uuid references auth.users on delete cascade,
       add updated_at text collate "C",
       add synced_at text collate "C" not null,
       add deleted_at text,
       add primary key (%2$s);
     create index on public.%1$I (user_id, synced_at);
     alter table public.%1$I enable row level security, force row level security;
     create policy own_rows on public.%1$I to authenticated
       using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
     revoke all on public.%1$I from public, anon, authenticated;
     grant select, insert, update, delete on public.%1$I to authenticated;
     create trigger limit_row after insert or update on public.%1$I
       for each row execute function private.limit_row()',
    name, (select string_agg(quote_ident(part), ', ') from unnest('{user_id}' || key) part));
  insert into private.synced_tables values (name, key);
end $$;
revoke execute on procedure private.add_synced_table(text, text[]) from public;

-- The rows stored after each table's cursor, oldest first, at most `lim` of each table. `since` names the tables:
-- {"tasks": null, "notes": "2026-03-01T08:15:42.120Z"}. An answer ends after some thousand bytes for each row asked for, and
-- after two megabytes; it then names the tables that have more to come under "more", and these are asked again from their
-- last `synced_at`, however few rows came.
create or replace function public.sync_pull(since json, lim integer) returns json
language plpgsql stable set search_path = '' as $$
declare
  most integer := least(greatest(lim, 1), 1000);
  budget integer := least(most * 4000, 2000000);
  answer text[] := '{}';
  more text[] := '{}';
  tbl text;
  cursor_text text;
  list text[];
  item record;
  last text;
begin
  for tbl, cursor_text in select * from json_each_text(since) loop
    if tbl <> 'user_settings' and not exists (select from private.sync_tables() t where t.name = tbl) then
      raise exception 'unknown table' using errcode = '42P01';
    end if;
    list := '{}';
    last := null;
    for item in execute format(
      'select row_to_json(t)::text as row, t.synced_at as stamp from public.%I t
       where t.user_id = $1 and t.synced_at > $2 order by t.synced_at limit $3', tbl)
      using auth.uid(), coalesce(cursor_text, ''), most
    loop
      -- Rows that share a stamp stay together: the next cursor is the last stamp.
      if budget <= 0 and item.stamp is distinct from last then
        more := more || tbl;
        exit;
      end if;
      list := list || item.row;
      last := item.stamp;
      budget := budget - octet_length(item.row);
    end loop;
    if list <> '{}' then
      answer := answer || format('%s:[%s]', to_json(tbl), array_to_string(list, ','));
    end if;
  end loop;
  if more <> '{}' then
    answer := answer || format('"more":%s', to_json(more));
  end if;
  return format('{%s}', array_to_string(answer, ','));
end $$;
