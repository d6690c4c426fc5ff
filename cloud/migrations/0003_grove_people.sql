-- Grove's people: cards, codes, follows, blocks, leaves. These procedures see every row and decide what an account may
-- know. A refusal is raised as its bare code word; a block is never revealed.

create function private.me() returns uuid
language plpgsql stable set search_path = '' as $$
begin
  if auth.uid() is null then
    raise exception 'not_signed_in';
  end if;
  return auth.uid();
end $$;

-- My id, once I have a card.
create function private.my_card() returns uuid
language plpgsql stable set search_path = '' as $$
begin
  if not exists (select from public.social_profiles where user_id = private.me()) then
    raise exception 'needs_profile';
  end if;
  return auth.uid();
end $$;

-- The id in a request; null when it can be nobody's.
create function private.person(id text) returns uuid
language sql immutable set search_path = '' as $$
  select case when id ~* '^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$' then id::uuid end
$$;

create function private.is_blocked(a uuid, b uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.social_blocks where (blocker, blocked) in ((a, b), (b, a)))
$$;

create function private.card(person uuid) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('userId', user_id, 'name', display_name, 'avatar', avatar, 'about', about)
  from public.social_profiles where user_id = person
$$;

-- How I follow a person: pending, accepted or null.
create function private.follow_status(me uuid, person uuid) returns text
language sql stable set search_path = '' as $$
  select status from public.social_follows where follower = me and followee = person
$$;

create function private.count_rate(wanted text, most integer, span interval) returns void
language plpgsql volatile set search_path = '' as $$
begin
  -- Attempts made at the same time count one after the other.
  perform pg_advisory_xact_lock(hashtextextended(auth.uid()::text, 0));
  delete from private.rate_log where user_id = auth.uid() and at < clock_timestamp() - interval '2 days';
  if (select count(*) from private.rate_log
      where user_id = auth.uid() and action = wanted and at > clock_timestamp() - span) >= most then
    raise exception 'rate_limited';
  end if;
  insert into private.rate_log (user_id, action) values (auth.uid(), wanted);
end $$;

create function private.new_code(person uuid) returns text
language plpgsql volatile set search_path = '' as $$
declare
  -- No I, L, O and U: they are misread.
  alphabet constant text := '0123456789ABCDEFGHJKMNPQRSTVWXYZ';
  random bytea;
  made text;
begin
  loop
    random := uuid_send(gen_random_uuid());
    -- These eight bytes of a random uuid are random throughout.
    select string_agg(substr(alphabet, get_byte(random, place) % 32 + 1, 1), '') into made
      from unnest('{0,1,2,3,4,5,10,11}'::integer[]) place;
    exit when not exists (select from public.social_codes where code = made);
  end loop;
  insert into public.social_codes values (person, made) on conflict (user_id) do update set code = made;
  return made;
end $$;

create function public.social_ensure_me(p_name text, p_avatar text) returns jsonb
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
begin
  insert into public.social_profiles (user_id, display_name, avatar)
    values (me, coalesce(nullif(left(btrim(p_name, E' \t\n\r'), 40), ''), 'Friend'), p_avatar)
    on conflict do nothing;
  -- Two PCs may ask at once: the second one waits above and finds the code of the first.
  return jsonb_build_object('code', coalesce(
    (select code from public.social_codes where user_id = me), private.new_code(me)));
end $$;

create function public.social_rotate_code() returns jsonb
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.my_card();
begin
  perform private.count_rate('rotate', 5, interval '1 day');
  return jsonb_build_object('code', private.new_code(me));
end $$;

create function public.social_find_by_code(p_code text) returns jsonb
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  wanted text := regexp_replace(upper(p_code), '[^0-9A-Z]', '', 'g');
begin
  if length(wanted) = 11 and starts_with(wanted, 'PEL') then
    wanted := substr(wanted, 4);
  end if;
  wanted := translate(wanted, 'OIL', '011');
  if wanted is null or wanted !~ '^[0-9A-HJKMNP-TV-Z]{8}$' then
    return null;
  end if;
  perform private.count_rate('find', 20, interval '1 hour');
  return (
    select private.card(user_id) - 'about'
      || jsonb_build_object('relation', coalesce(private.follow_status(me, user_id), 'none'))
    from public.social_codes join public.social_profiles using (user_id)
    where code = wanted and findable and user_id <> me and not private.is_blocked(me, user_id));
end $$;

create function public.social_request_follow(p_target text) returns text
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.my_card();
  person uuid := private.person(p_target);
  approves boolean;
begin
  if coalesce(p_target, '') = '' or person = me then
    raise exception 'not_allowed';
  end if;
  select approve_followers into approves from public.social_profiles where user_id = person;
  if not found then
    raise exception 'not_found';
  end if;
  -- Counted before anything is known of a block: a limit that only others reach would reveal it.
  perform private.count_rate('follow', 50, interval '1 day');
  if private.is_blocked(me, person) then
    return 'pending';
  end if;
  insert into public.social_follows (follower, followee, status, accepted_at)
    values (me, person, case when approves then 'pending' else 'accepted' end,
      case when not approves then private.now() end)
    on conflict do nothing;
  return private.follow_status(me, person);
end $$;

create function public.social_respond_follow(p_follower text, p_accept boolean) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_follower);
begin
  if p_accept then
    update public.social_follows set status = 'accepted', accepted_at = private.now()
      where follower = person and followee = me and status = 'pending';
  else
    delete from public.social_follows where follower = person and followee = me and status = 'pending';
  end if;
  return found;
end $$;

create function public.social_block(p_target text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_target);
begin
  if person = me or not exists (select from auth.users where id = person) then
    return false;
  end if;
  insert into public.social_blocks (blocker, blocked) values (me, person) on conflict do nothing;
  delete from public.social_follows where (follower, followee) in ((me, person), (person, me));
  delete from public.social_leaves where (from_user, to_user) in ((me, person), (person, me));
  return true;
end $$;

create function private.are_connected(a uuid, b uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from public.social_follows where (follower, followee) in ((a, b), (b, a)) and status = 'accepted')
$$;

create function public.social_send_leaf(p_to text, p_kind text, p_target text, p_word text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_to);
begin
  if person is null or person = me or private.is_blocked(me, person) then
    return false;
  end if;
  if p_kind not in ('checkin', 'step', 'milestone', 'goal', 'streak', 'profile')
    or p_word not in ('nice', 'keep_going', 'proud', 'with_you')
    or length(p_target) > 80 or num_nulls(p_kind, p_word) > 0
    or not private.are_connected(me, person) then
    raise exception 'not_allowed';
  end if;
  if (select leaves_from from public.social_profiles where user_id = person) <> 'grove' then
    return false;
  end if;
  perform private.count_rate('leaf', 40, interval '1 day');
  insert into public.social_leaves (from_user, to_user, kind, target_id, word)
    values (me, person, p_kind, p_target, p_word) on conflict do nothing;
  return found;
end $$;

-- Who asks to follow me.
create function private.follow_requests(me uuid) returns jsonb
language sql stable set search_path = '' as $$
  select coalesce(jsonb_agg(private.card(follower) || jsonb_build_object('at', created_at) order by created_at), '[]')
  from public.social_follows
  where followee = me and status = 'pending' and not private.is_blocked(me, follower)
$$;

create function public.social_grove() returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
begin
  return jsonb_build_object(
    'following', (
      select coalesce(jsonb_agg(private.card(followee) || jsonb_build_object(
        'status', status, 'snapshot', case when status = 'accepted' then data end) order by created_at), '[]')
      from public.social_follows left join public.social_snapshots on user_id = followee
      where follower = me and not private.is_blocked(me, followee)),
    'followers', (
      select coalesce(jsonb_agg(private.card(follower) || jsonb_build_object('since', accepted_at)
        order by created_at), '[]')
      from public.social_follows
      where followee = me and status = 'accepted' and not private.is_blocked(me, follower)),
    'requests', private.follow_requests(me),
    'blocked', (
      select coalesce(jsonb_agg(private.card(blocked) order by created_at), '[]')
      from public.social_blocks where blocker = me));
end $$;

create function public.social_person(p_user text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_user);
  i_follow text := private.follow_status(me, person);
  follows_me text := private.follow_status(person, me);
begin
  if person is distinct from me and (private.is_blocked(me, person) or num_nonnulls(i_follow, follows_me) = 0) then
    return null;
  end if;
  return private.card(person) || jsonb_build_object(
    'iFollow', i_follow,
    'followsMe', coalesce(follows_me = 'accepted', false),
    'snapshot', (select data from public.social_snapshots
      where user_id = person and (person = me or i_follow = 'accepted')),
    'shared', (
      select coalesce(jsonb_agg(jsonb_build_object('id', id, 'kind', kind, 'title', title) order by item.created_at), '[]')
      from public.shared_items item
        join public.shared_members mine on mine.item_id = id and mine.user_id = me and mine.status = 'active'
        join public.shared_members theirs on theirs.item_id = id and theirs.user_id = person and theirs.status = 'active'
      where deleted_at is null));
end $$;

create function public.social_inbox(p_since text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
  after text := private.iso(coalesce(p_since::timestamptz, now() - interval '30 days'));
begin
  return jsonb_build_object(
    'requests', private.follow_requests(me),
    'accepted', (
      select coalesce(jsonb_agg(private.card(followee) || jsonb_build_object('at', accepted_at) order by accepted_at), '[]')
      from public.social_follows where follower = me and status = 'accepted' and accepted_at > after),
    'invites', (
      select coalesce(jsonb_agg(jsonb_build_object('itemId', id, 'kind', kind, 'title', title, 'data', data,
        'from', private.card(invited_by), 'at', member.updated_at) order by member.updated_at), '[]')
      from public.shared_members member join public.shared_items item on id = item_id
      where user_id = me and status = 'invited' and item.deleted_at is null
        and not private.is_blocked(me, invited_by)),
    'joined', (
      select coalesce(jsonb_agg(private.card(theirs.user_id)
        || jsonb_build_object('itemId', theirs.item_id, 'at', theirs.joined_at) order by theirs.joined_at), '[]')
      from public.shared_members mine join public.shared_members theirs using (item_id)
      where mine.user_id = me and mine.role = 'owner' and mine.status = 'active'
        and theirs.user_id <> me and theirs.status = 'active' and theirs.joined_at > after
        and not private.is_blocked(me, theirs.user_id)),
    'leaves', (
      select coalesce(jsonb_agg(jsonb_build_object('id', id, 'from', private.card(from_user), 'kind', kind,
        'targetId', target_id, 'word', word, 'at', created_at) order by created_at), '[]')
      from public.social_leaves
      where to_user = me and seen_at is null and not private.is_blocked(me, from_user)));
end $$;
