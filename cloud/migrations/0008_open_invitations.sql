-- Whoever accepts an invitation reads everything that the members have written. So it holds only while they go on, and while
-- the owner and I follow each other, as when it was sent. A block ends the follows; one can also stand between me and a
-- former owner who invited me.
create or replace function private.open_invites(me uuid) returns text[]
language sql stable set search_path = '' as $$
  select array(
    select id from public.shared_members join public.shared_items on id = item_id
    where user_id = me and status = 'invited' and deleted_at is null
      and private.follow_status(me, owner_id) = 'accepted' and private.follow_status(owner_id, me) = 'accepted'
      and not private.is_blocked(me, invited_by))
$$;
