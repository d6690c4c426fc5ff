-- Grove: a small circle of friends. People see one another only through the procedures of the next files; the tables
-- themselves show each account its own rows. All times are texts such as 2026-03-01T08:15:42.120Z.

create function private.now() returns text
language sql volatile set search_path = '' as $$ select private.iso(clock_timestamp()) $$;

-- A friend's avatar is shown on one's own PC: it may be a mascot, initials or a small picture, never an address.
create function private.valid_avatar(avatar text) returns boolean
language sql immutable set search_path = '' as $$
  select avatar ~ '^(mascot:[a-z0-9-]{1,24}|initials:[A-Za-z]{1,12})$'
    or length(avatar) <= 60000 and avatar ~ '^data:image/webp;base64,[A-Za-z0-9+/]*=*$'
$$;

create function private.short_texts(list jsonb, most integer) returns boolean
language sql immutable set search_path = '' as $$
  select jsonb_typeof(list) = 'array' and jsonb_array_length(list) <= most
    and not exists (
      select from jsonb_array_elements(list) item
      where jsonb_typeof(item) <> 'string' or length(item #>> '{}') not between 1 and 40)
$$;

create function private.whole_number(value jsonb, most integer) returns boolean
language sql immutable set search_path = '' as $$
  select jsonb_typeof(value) = 'number' and value::numeric between 0 and most
$$;

-- What a person may publish about their progress: these keys in these shapes, and nothing else.
create function private.valid_snapshot(data jsonb) returns boolean
language sql immutable set search_path = '' as $$
  select jsonb_typeof(data) = 'object' and octet_length(data::text) <= 10000 and not exists (
    select from jsonb_each(case when jsonb_typeof(data) = 'object' then data else '{}' end) field
    where not coalesce(case key
      when 'showUpWeek' then jsonb_path_match(value, '$.type() == "array" && $.size() == 7')
        and not jsonb_path_exists(value, '$[*] ? (@.type() != "boolean")')
      when 'shelf' then private.short_texts(value, 5)
      when 'focusWeekMinutes' then private.whole_number(value, 10080)
      when 'level' then private.whole_number(value, 999)
      when 'identity' then private.short_texts(value, 3)
      when 'habitsWeek' then private.whole_number(value, 1000)
      when 'since' then value #>> '{}' ~ '^\d{4}-\d\d$'
    end, false))
$$;

-- The fields of a shared habit or goal: short plain values.
create function private.valid_item_data(data jsonb) returns boolean
language sql immutable set search_path = '' as $$
  select jsonb_typeof(data) = 'object' and octet_length(data::text) <= 16384
    and not jsonb_path_exists(data, '$.* ? (@.type() == "object" || @.type() == "array")')
$$;

create table public.social_profiles (
  user_id uuid primary key references auth.users on delete cascade,
  display_name text not null check (length(display_name) between 1 and 40),
  avatar text check (private.valid_avatar(avatar)),
  about text check (length(about) <= 140),
  approve_followers boolean not null default true,
  findable boolean not null default true,
  leaves_from text not null default 'grove' check (leaves_from in ('grove', 'off')),
  created_at text not null default private.now(),
  updated_at text not null default private.now()
);

create table public.social_codes (
  user_id uuid primary key references public.social_profiles on delete cascade,
  code text not null unique
);

create table public.social_follows (
  follower uuid references public.social_profiles on delete cascade,
  followee uuid references public.social_profiles on delete cascade,
  status text not null check (status in ('pending', 'accepted')),
  created_at text not null default private.now(),
  accepted_at text,
  primary key (follower, followee)
);
create index on public.social_follows (followee);

create table public.social_blocks (
  blocker uuid references auth.users on delete cascade,
  blocked uuid references auth.users on delete cascade,
  created_at text not null default private.now(),
  primary key (blocker, blocked)
);
create index on public.social_blocks (blocked);

create table public.social_leaves (
  id text primary key default gen_random_uuid()::text,
  from_user uuid not null references public.social_profiles on delete cascade,
  to_user uuid not null references public.social_profiles on delete cascade,
  kind text not null check (kind in ('checkin', 'step', 'milestone', 'goal', 'streak', 'profile')),
  target_id text check (length(target_id) <= 80),
  word text not null check (word in ('nice', 'keep_going', 'proud', 'with_you')),
  created_at text not null default private.now(),
  seen_at text
);
create unique index on public.social_leaves (from_user, to_user, kind, coalesce(target_id, ''));
create index on public.social_leaves (to_user) where seen_at is null;

create table public.social_snapshots (
  user_id uuid primary key references public.social_profiles on delete cascade,
  data jsonb not null check (private.valid_snapshot(data)),
  updated_at text not null default private.now()
);

-- Habit buddies and shared goals. `synced_at` is the cursor of a pull.
create table public.shared_items (
  id text primary key check (length(id) between 8 and 64),
  kind text not null check (kind in ('habit', 'goal')),
  owner_id uuid not null,
  title text not null check (length(title) between 1 and 200),
  data jsonb not null check (private.valid_item_data(data)),
  created_at text not null,
  updated_at text not null,
  deleted_at text,
  synced_at text collate "C" not null
);
create index on public.shared_items (owner_id) where deleted_at is null;

create table public.shared_members (
  item_id text references public.shared_items on delete cascade,
  user_id uuid,
  role text not null check (role in ('owner', 'member')),
  status text not null check (status in ('invited', 'active', 'declined', 'left', 'removed')),
  invited_by uuid,
  joined_at text,
  updated_at text not null,
  synced_at text collate "C" not null,
  primary key (item_id, user_id)
);
create index on public.shared_members (user_id);

create table public.shared_habit_checkins (
  item_id text references public.shared_items on delete cascade,
  user_id uuid,
  day text check (day ~ '^\d{4}-\d\d-\d\d$'),
  kind text not null check (kind in ('done', 'more', 'rest')),
  updated_at text not null,
  deleted_at text,
  synced_at text collate "C" not null,
  primary key (item_id, user_id, day)
);

create table public.shared_goal_phases (
  id text primary key,
  item_id text not null references public.shared_items on delete cascade,
  title text, description text, start_date text, deadline text, status text, order_index bigint,
  is_completed bigint, completion_comment text, created_at text,
  updated_at text not null,
  updated_by uuid,
  deleted_at text,
  synced_at text collate "C" not null
);

create table public.shared_goal_steps (
  id text primary key,
  item_id text not null references public.shared_items on delete cascade,
  phase_id text, title text, done bigint, done_at text, done_by uuid, estimate_minutes bigint, due_at text,
  assignee_id uuid, order_index bigint, created_at text,
  updated_at text not null,
  updated_by uuid,
  deleted_at text,
  synced_at text collate "C" not null
);

create table public.shared_goal_activity (
  id text primary key,
  item_id text not null references public.shared_items on delete cascade,
  actor_id uuid,
  type text, payload jsonb, created_at text,
  synced_at text collate "C" not null
);

create index on public.shared_items (synced_at);
create index on public.shared_habit_checkins (item_id, synced_at);
create index on public.shared_goal_phases (item_id, synced_at);
create index on public.shared_goal_steps (item_id, synced_at);
create index on public.shared_goal_activity (item_id, synced_at);

-- What each account did of which it may only do so much.
create table private.rate_log (
  user_id uuid not null references auth.users on delete cascade,
  action text not null,
  at timestamptz not null default clock_timestamp()
);
create index on private.rate_log (user_id, action, at);

-- When anything shared last changed. Its one row is also the lock that lets these changes take turns.
create table private.shared_clock (last timestamptz not null);
insert into private.shared_clock values (now());

do $$
declare
  t regclass;
begin
  for t in select c.oid from pg_catalog.pg_class c where c.relkind = 'r' and (
    c.relnamespace = 'public'::regnamespace and c.relname ~ '^(social|shared)_'
    or c.oid in ('private.rate_log'::regclass, 'private.shared_clock'::regclass))
  loop
    execute format(
      'alter table %s enable row level security, force row level security;
       revoke all on %s from public, anon, authenticated', t, t);
  end loop;
end $$;

-- What an account may do with the tables themselves.
create policy own_card on public.social_profiles to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
grant select, update (display_name, avatar, about, approve_followers, findable, leaves_from, updated_at)
  on public.social_profiles to authenticated;

create policy own_code on public.social_codes for select to authenticated using (user_id = (select auth.uid()));
grant select on public.social_codes to authenticated;

create policy own_follows on public.social_follows to authenticated using ((select auth.uid()) in (follower, followee));
grant select (follower, followee), delete on public.social_follows to authenticated;

create policy own_blocks on public.social_blocks to authenticated using (blocker = (select auth.uid()));
grant select (blocker, blocked), delete on public.social_blocks to authenticated;

create policy received_leaves on public.social_leaves to authenticated using (to_user = (select auth.uid()));
grant select (id, to_user, seen_at), update (seen_at) on public.social_leaves to authenticated;

create policy own_snapshot on public.social_snapshots to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
grant select, insert, update on public.social_snapshots to authenticated;

create function private.needs_profile() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from public.social_profiles where user_id = new.user_id) then
    raise exception 'needs_profile';
  end if;
  return new;
end $$;
create trigger needs_profile before insert on public.social_snapshots
  for each row execute function private.needs_profile();
