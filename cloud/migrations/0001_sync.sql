-- The personal cloud: what one PC of an account wrote, for its other PCs.
--
-- One table for each synced table of the application, with the same columns except those that stay on one PC. Only keys
-- are NOT NULL: one odd row must not stop a PC. Times are texts and come back as they went up.

create schema private; -- not exposed by the API
grant usage on schema private to authenticated;

create table public.tasks (
  id text, title text, description text, category text, priority bigint, is_today_focus bigint, status text,
  due_at text, estimated_minutes bigint, is_recurring bigint, recurrence_rule text, created_at text,
  focus_date text, planned_start text, planned_minutes bigint
);
create table public.task_completions (
  id text, task_id text, title text, category text, priority bigint, estimated_minutes bigint,
  was_focus bigint, completed_at text
);
create table public.pomodoro_sessions (
  id text, task_id text, start_at text, end_at text, duration_minutes bigint, interrupted bigint, type text
);
create table public.goals (
  id text, title text, description text, category text, priority bigint, deadline text, status text,
  created_at text, why text, emoji text, color text, start_date text, achieved_at text, cover text,
  cover_pos bigint
);
create table public.goal_phases (
  id text, goal_id text, title text, description text, start_date text, deadline text, status text,
  order_index bigint, is_completed bigint, completion_comment text, created_at text
);
create table public.goal_steps (
  id text, goal_id text, phase_id text, title text, done bigint, done_at text, estimate_minutes bigint,
  due_at text, assignee_id text, task_id text, order_index bigint, created_at text
);
create table public.goal_activity (
  id text, goal_id text, actor_id text, type text, payload text, created_at text
);
create table public.events (
  id text, title text, start_at text, end_at text, all_day bigint, place text, color text, repeat text,
  exdates text, notes text, created_at text, repeat_until text
);
create table public.rest_blocks (
  id text, start_at text, end_at text, all_day bigint, label text, created_at text
);
create table public.habits (
  id text, title text, category text, created_at text, max_streak bigint, emoji text, color text,
  identity text, tiny_version text, full_version text, cue_type text, cue text, place text,
  schedule_type text, schedule_days text, weekly_target bigint, time_of_day text, goal_id text, status text,
  is_replacement bigint, paused_at text, shared_habit_id text
);
create table public.habit_logs (
  id text, habit_id text, completed_at text, kind text, day text
);
create table public.notes (
  id text, title text, content text, created_at text, plain_text text, color text, pinned bigint,
  archived bigint, trashed_at text, inbox bigint, kind text, sketch text
);
create table public.labels (
  id text, name text, color text, created_at text
);
create table public.note_labels (
  note_id text, label_id text
);
create table public.note_links (
  id text, note_id text, target_type text, target_id text, created_at text
);
create table public.stickers (
  id text, name text, src text, kind text, created_at text
);
create table public.diary_vault (
  id text, salt_pin text, wrapped_pin text, salt_rec text, wrapped_rec text, auto_lock_min bigint,
  created_at text
);
create table public.diary_entries (
  id text, title text, content text, mood text, attachments text, created_at text, entry_date text,
  entry_type text, prompt text, mood_score bigint, emotions text, tags text, stickers text, word_count bigint,
  encrypted bigint, cipher text
);
create table public.wellness_log (
  id text, kind text, seconds bigint, created_at text
);
create table public.article_state (
  article_id bigint, bookmarked bigint, progress double precision, read_at text
);
create table public.reward_ledger (
  id text, seq bigint, day text, source text, source_id text, coins bigint, xp bigint, note text, meta text,
  created_at text, prev_hash text, hash text, device_id text
);
create table public.reward_badges (
  badge_id text, unlocked_at text, seen bigint
);
create table public.reward_meta (
  key text, value text
);
create table public.app_meta (
  key text, value text
);
create table public.room_items (
  id text, item_id text, placed bigint, x bigint, z bigint, rot bigint, created_at text
);
create table public.garden_plants (
  id text, species text, x bigint, z bigint, planted_at text, watered_at text, growth_ms bigint,
  last_tick text, bloomed_at text, variant text, gathered bigint
);
create table public.garden_items (
  id text, item_id text, placed bigint, x bigint, z bigint, rot bigint, created_at text
);
create table public.garden_seeds (
  species text, count bigint
);
create table public.garden_land (
  patch_id text, bought_at text
);
create table public.garden_gifts (
  key text, kind text, payload text, created_at text
);
-- The settings object of each account.
create table public.user_settings (
  data json
);

-- The tables that sync may name, with their natural keys.
create function private.sync_tables() returns table (name text, key text[])
language sql immutable set search_path = '' as $$
  values
    ('tasks', '{id}'::text[]), ('task_completions', '{id}'), ('pomodoro_sessions', '{id}'), ('goals', '{id}'),
    ('goal_phases', '{id}'), ('goal_steps', '{id}'), ('goal_activity', '{id}'), ('events', '{id}'),
    ('rest_blocks', '{id}'), ('habits', '{id}'), ('habit_logs', '{id}'), ('notes', '{id}'), ('labels', '{id}'),
    ('note_labels', '{note_id,label_id}'), ('note_links', '{id}'), ('stickers', '{id}'), ('diary_vault', '{id}'),
    ('diary_entries', '{id}'), ('wellness_log', '{id}'), ('article_state', '{article_id}'), ('reward_ledger', '{id}'),
    ('reward_badges', '{badge_id}'), ('reward_meta', '{key}'), ('app_meta', '{key}'), ('room_items', '{id}'),
    ('garden_plants', '{id}'), ('garden_items', '{id}'), ('garden_seeds', '{species}'), ('garden_land', '{patch_id}'),
    ('garden_gifts', '{key}')
$$;

-- When the account's last change was stored. Its row is also the lock that lets changes of one account take turns.
create table private.sync_clock (
  user_id uuid primary key references auth.users on delete cascade,
  last timestamptz not null
);

-- What all of them have in common. Texts compare byte by byte, as on the PCs.
do $$
declare
  t record;
begin
  for t in select name, key from private.sync_tables() union all values ('user_settings', '{}'::text[]) loop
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
       grant select, insert, update, delete on public.%1$I to authenticated',
      t.name, array_to_string('{user_id}' || t.key, ', '));
  end loop;
end $$;

alter table private.sync_clock enable row level security, force row level security;
create policy own_row on private.sync_clock to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
grant select, insert, update on private.sync_clock to authenticated;

create function private.iso(moment timestamptz) returns text
language sql stable set search_path = '' as $$
  select to_char(moment at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS.MS"Z"')
$$;

-- The first of `wanted` stamps, a millisecond apart, later than any before. Whoever takes stamps holds the account's lock
-- until the change is committed, so a reader that has seen one stamp never misses an earlier one.
create function private.take_stamps(wanted integer) returns timestamptz
language sql volatile set search_path = '' as $$
  insert into private.sync_clock as clock values (auth.uid(), clock_timestamp() + wanted * interval '1 ms')
  on conflict (user_id) do update
    set last = greatest(clock_timestamp(), clock.last + interval '1 ms') + wanted * interval '1 ms'
  returning last - wanted * interval '1 ms'
$$;

create function private.just_after(stamp text) returns text
language sql stable set search_path = '' as $$
  select case
    when stamp ~ '^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$' then private.iso(stamp::timestamptz + interval '1 ms')
    else stamp
  end
$$;

-- Stores rows, or marks them as deleted at a time; answers how many of them won against what is stored.
-- Whatever loses makes the winner be stamped again, so that the PC that sent it gets the winner with its next pull.
create function private.sync_store(tbl text, rows jsonb, deleted text) returns integer
language plpgsql volatile set search_path = '' as $$
declare
  own text[] := '{user_id,synced_at,deleted_at}';
  key text[] := (select t.key from private.sync_tables() t where t.name = tbl);
  -- Every name in the statement comes from the list of tables and the catalogue, none from the request.
  key_names text;
  same_key text;
  newer_row text;
  won integer;
begin
  if key is null then
    raise exception 'unknown table' using errcode = '42P01';
  end if;
  select string_agg(format('sent.%I', name), ', '), string_agg(format('t.%1$I = sent.%1$I', name), ' and ')
    into key_names, same_key from unnest(key) name;
  select string_agg(format('%1$I = excluded.%1$I', attname), ', ') into newer_row
    from pg_catalog.pg_attribute
    where attrelid = format('public.%I', tbl)::regclass and attnum > 0 and not attisdropped;

  execute format(
    $sql$
    -- No name that it makes up may be that of a column.
    with sent as (
      select distinct on (%2$s) sent.*, item.value - $3 as sent_row, item.place as sent_place,
        coalesce($4, sent.updated_at, '') collate "C" as sent_at
      from jsonb_array_elements($1) with ordinality item(value, place),
        jsonb_populate_record(null::public.%1$I, item.value) sent
      order by %2$s, sent.updated_at desc nulls last
    ), judged as (
      select t, sent_place, case
        when t.user_id is null or sent_at > coalesce(t.updated_at, '') then 'wins'
        when sent_at < coalesce(t.updated_at, '') then 'loses'
        when $4 is not null then 'wins'
        when t.deleted_at is not null then 'loses'
        -- The same entry may have been sealed anew, under another passphrase.
        when $5 then 'wins'
        when jsonb_populate_record(t, sent_row) is distinct from t then 'ties'
      end as verdict,
      sent_row || case when $4 is null then '{"deleted_at": null}' else
        jsonb_build_object('updated_at', $4, 'deleted_at', $4) end as new_row
      from sent left join public.%1$I t on t.user_id = $2 and %3$s
    ), stored as (
      insert into public.%1$I
      select row.* from judged, jsonb_populate_record(
        -- Nothing but its key remains of a deleted row; a column that a pushed row does not name keeps its value.
        case when verdict = 'wins' and $4 is not null then null else judged.t end,
        case verdict
          when 'wins' then new_row
          when 'loses' then '{}'
          -- Two PCs wrote in the same millisecond: the first change stays, and becomes the newer one for both.
          when 'ties' then jsonb_build_object('updated_at', private.just_after((judged.t).updated_at))
        end
        -- Few rows share a stamp: a pull reads a page and goes on behind its last stamp.
        || jsonb_build_object('user_id', $2, 'synced_at', private.iso($6 + (sent_place - 1) / 50 * interval '1 ms'))
      ) row
      where verdict is not null
      on conflict (user_id, %4$s) do update set %5$s
    )
    select count(*) from judged where verdict = 'wins'
    $sql$,
    tbl, key_names, same_key, array_to_string(key, ', '), newer_row)
  into won
  using rows, auth.uid(), own, deleted, tbl in ('diary_entries', 'diary_vault'),
    private.take_stamps(jsonb_array_length(rows) / 50 + 1);
  return won;
end $$;

-- The newer `updated_at` wins.
create function public.sync_push(tbl text, rows jsonb) returns integer
language sql volatile set search_path = '' as $$
  select private.sync_store(tbl, rows, null)
$$;

-- A row that was changed later than `at` stays. Deleted keys are remembered for ever: a PC that was away for a year must not
-- bring them back. So are unknown ones, since the push that creates them may still be on its way.
create function public.sync_delete(tbl text, keys jsonb, at text) returns integer
language sql volatile set search_path = '' as $$
  select private.sync_store(tbl, keys, coalesce(at, private.iso(clock_timestamp())))
$$;

create function public.sync_push_settings(d json, at text) returns integer
language sql volatile set search_path = '' as $$
  with stamp as (select private.iso(private.take_stamps(1)) as now), stored as (
    insert into public.user_settings as settings (user_id, data, updated_at, synced_at)
    select auth.uid(), d, at, now from stamp
    on conflict (user_id) do update
      set data = excluded.data, updated_at = excluded.updated_at, synced_at = excluded.synced_at, deleted_at = null
      where excluded.updated_at > coalesce(settings.updated_at, '')
    returning 1
  )
  select count(*)::integer from stored
$$;

-- The rows stored after each table's cursor, oldest first, at most `lim` of each table. `since` names the tables:
-- {"tasks": null, "notes": "2026-03-01T08:15:42.120Z"}. An answer ends after some megabytes; it then names the tables that
-- have more to come under "more", and these are asked again from their last `synced_at`, however few rows came.
create function public.sync_pull(since json, lim integer) returns json
language plpgsql stable set search_path = '' as $$
declare
  budget integer := 2000000;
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
      using auth.uid(), coalesce(cursor_text, ''), least(greatest(lim, 1), 1000)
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

-- Row-level security holds inside all of these: they run with the rights of the account that calls them.
revoke execute on all functions in schema private from public;
grant execute on all functions in schema private to authenticated;
revoke execute on function
  public.sync_push(text, jsonb), public.sync_delete(text, jsonb, text),
  public.sync_push_settings(json, text), public.sync_pull(json, integer) from public, anon;
grant execute on function
  public.sync_push(text, jsonb), public.sync_delete(text, jsonb, text),
  public.sync_push_settings(json, text), public.sync_pull(json, integer) to authenticated;
