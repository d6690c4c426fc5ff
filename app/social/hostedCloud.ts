import type { SupabaseClient } from '@supabase/supabase-js'
import { answered } from '../sync/transport.ts'
import type { CloudGrove, CloudInbox, GroveCloud, SharedPage } from './GroveCloud.ts'
import type { ProfileRow } from './rules/card.ts'
import { mapSocialError, SocialError } from './rules/socialError.ts'

type Reply = Parameters<typeof answered>[0]

const NO_GROVE: CloudGrove = { following: [], followers: [], requests: [], blocked: [] }

const count = (answer: unknown): number => Number(answer) || 0

/** Grove's side of the hosted project. Both getters are asked at every call: it serves whoever is signed in then. */
export function createHostedCloud(
  getClient: () => SupabaseClient | null,
  getUserId: () => string | null,
): GroveCloud {
  async function ask(request: (client: SupabaseClient) => Reply): Promise<unknown> {
    const client = getClient()
    if (!client) throw new SocialError('unavailable', 'Not connected.')
    try {
      return await answered(request(client))
    } catch (error) {
      throw mapSocialError(error)
    }
  }
  const call = (procedure: string, args?: object) => ask((client) => client.rpc(procedure, args))

  function me(): string {
    const userId = getUserId()
    if (!userId) throw new SocialError('not_signed_in')
    return userId
  }
  const now = () => new Date().toISOString()

  return {
    getMe: async () => {
      const userId = me()
      const profile = (await ask((client) =>
        client.from('social_profiles').select('*').eq('user_id', userId).maybeSingle(),
      )) as ProfileRow | null
      if (!profile) return null
      const row = (await ask((client) =>
        client.from('social_codes').select('code').eq('user_id', userId).maybeSingle(),
      )) as { code: string } | null
      return { profile, code: row?.code ?? null }
    },
    ensureMe: async (name, avatar) =>
      ((await call('social_ensure_me', { p_name: name, p_avatar: avatar ?? null })) ?? {}) as {
        code?: string
      },
    saveMe: async (patch) => {
      const userId = me()
      return (await ask((client) =>
        client
          .from('social_profiles')
          .update({ ...patch, updated_at: now() })
          .eq('user_id', userId)
          .select()
          .maybeSingle(),
      )) as ProfileRow | null
    },
    rotateCode: async () => ((await call('social_rotate_code')) ?? {}) as { code?: string },
    findByCode: async (code) =>
      (await call('social_find_by_code', { p_code: code })) as Awaited<ReturnType<GroveCloud['findByCode']>>,
    requestFollow: async (userId) =>
      (await call('social_request_follow', { p_target: userId })) === 'accepted' ? 'accepted' : 'pending',
    respondFollow: async (userId, accept) =>
      Boolean(await call('social_respond_follow', { p_follower: userId, p_accept: accept })),
    stopFollowing: async (userId) => {
      const follower = me()
      await ask((client) =>
        client.from('social_follows').delete().eq('follower', follower).eq('followee', userId),
      )
    },
    removeFollower: async (userId) => {
      const followee = me()
      await ask((client) =>
        client.from('social_follows').delete().eq('followee', followee).eq('follower', userId),
      )
    },
    block: async (userId) => Boolean(await call('social_block', { p_target: userId })),
    unblock: async (userId) => {
      const blocker = me()
      await ask((client) =>
        client.from('social_blocks').delete().eq('blocker', blocker).eq('blocked', userId),
      )
    },
    sendLeaf: async (to, kind, targetId, word) =>
      Boolean(await call('social_send_leaf', { p_to: to, p_kind: kind, p_target: targetId, p_word: word })),
    grove: async () => ((await call('social_grove')) ?? NO_GROVE) as CloudGrove,
    person: async (userId) =>
      (await call('social_person', { p_user: userId })) as Awaited<ReturnType<GroveCloud['person']>>,
    inbox: async (since) => ((await call('social_inbox', { p_since: since || null })) ?? {}) as CloudInbox,
    markSeen: async (ids = []) => {
      if (ids.length === 0) return
      const userId = me()
      await ask((client) =>
        client
          .from('social_leaves')
          .update({ seen_at: now() })
          .eq('to_user', userId)
          .in('id', [...ids]),
      )
    },
    publishSnapshot: async (data) => {
      const userId = me()
      await ask((client) =>
        client.from('social_snapshots').upsert({ user_id: userId, data, updated_at: now() }),
      )
    },
    forgetMe: async () => Boolean(await call('social_forget_me')),
    sharedCreate: async (id, kind, title, data) =>
      Boolean(await call('shared_create', { p_id: id, p_kind: kind, p_title: title, p_data: data ?? {} })),
    sharedInvite: async (itemId, userId) =>
      String((await call('shared_invite', { p_item: itemId, p_user: userId })) ?? 'invited'),
    sharedRespond: async (itemId, accept) =>
      Boolean(await call('shared_respond', { p_item: itemId, p_accept: accept })),
    sharedLeave: async (itemId) => Boolean(await call('shared_leave', { p_item: itemId })),
    sharedRemoveMember: async (itemId, userId) =>
      Boolean(await call('shared_remove_member', { p_item: itemId, p_user: userId })),
    sharedEnd: async (itemId) => Boolean(await call('shared_end', { p_item: itemId })),
    sharedPull: async (cursors = {}, limit = 500, itemId = null) =>
      ((await call('shared_pull', { p_since: cursors, p_lim: limit, p_item: itemId })) ?? {}) as SharedPage,
    sharedPush: async (list, rows) => count(await call('shared_push', { p_tbl: list, p_rows: rows })),
    sharedDelete: async (list, ids, at) =>
      count(await call('shared_delete', { p_tbl: list, p_ids: ids, p_at: at })),
  }
}
