// Made from the migrations by `npm run types`.

interface Table<Row, Optional extends keyof Row> {
  Row: Row;
  /**
   * Splits the columns in two: those named in Optional may be left out of a new row, the others
   * must be given. For asset_sections that leaves workspace_id and name as the required ones.
   * Optional is about leaving out, not about null: a column takes null only where its own type
   * says so.
   */
  Insert: Omit<Row, Optional> & Partial<Pick<Row, Optional>>;
  /**
   * Every column may be left out and none is held back, so the compiler also accepts a change of
   * id or workspace_id.
   */
  Update: Partial<Row>;
  /**
   * The client derives the shape of embedded selects from this list. Being empty, it tells of no
   * foreign key, so a select that joins two tables gets no row type from here.
   */
  Relationships: [];
}

/**
 * An alias and not an interface, since only an alias fits the client's demand for a record of
 * tables by name. It stands apart from Database so that the procedures below can name its rows.
 */
export type Tables = {
  /**
   * A new entry needs only entity_type and action; it may belong to no workspace and to no user.
   */
  activity_log: Table<
    {
      id: string;
      workspace_id: string | null;
      entity_type: string;
      entity_id: string | null;
      action: string;
      title: string;
      /**
       * Arrives as parsed JSON of no promised shape, and unknown makes the reader check it before
       * use. The same holds for the other columns of this type, where null is possible too.
       */
      details: unknown;
      user_id: string | null;
      author_name: string;
      /**
       * Times travel as JSON strings here and in the other tables, so they have to be parsed
       * before any reckoning with them.
       */
      created_at: string;
    },
    'id' | 'workspace_id' | 'entity_id' | 'title' | 'details' | 'user_id' | 'author_name' | 'created_at'
  >;
  asset_sections: Table<
    {
      id: string;
      workspace_id: string;
      name: string;
      sort_order: number;
      created_at: string;
      updated_at: string;
      is_money: boolean;
    },
    'id' | 'sort_order' | 'created_at' | 'updated_at' | 'is_money'
  >;
  /**
   * Only workspace_id and name are required of a new row; the optional list has to grow with each
   * column that the database can fill by itself, or every insert would have to name it.
   */
  assets: Table<
    {
      id: string;
      workspace_id: string;
      user_id: string | null;
      name: string;
      description: string | null;
      /**
       * An open string, unlike kind below: a misspelt status compiles, and a switch over it needs
       * a default branch.
       */
      status: string;
      category: string | null;
      asset_type: string | null;
      quantity: number;
      /**
       * Null means that no minimum is set, which is not the same as 0. A plain truth test would
       * treat both alike.
       */
      min_quantity: number | null;
      unit: string;
      section_id: string | null;
      sort_order: number;
      serial_number: string | null;
      /**
       * Stands beside serial_number, and nothing in the types ties the two together. Null and an
       * empty list are both possible, so check for both before taking the first element.
       */
      serial_numbers: string[] | null;
      photo_url: string | null;
      is_archived: boolean;
      created_at: string;
      updated_at: string;
      corrections: unknown;
      kind: 'goods' | 'account' | 'debt';
      told_at: string | null;
    },
    | 'id'
    | 'user_id'
    | 'description'
    | 'status'
    | 'category'
    | 'asset_type'
    | 'quantity'
    | 'min_quantity'
    | 'unit'
    | 'section_id'
    | 'sort_order'
    | 'serial_number'
    | 'serial_numbers'
    | 'photo_url'
    | 'is_archived'
    | 'created_at'
    | 'updated_at'
    | 'corrections'
    | 'kind'
    | 'told_at'
  >;
  /**
   * With never as the optional part, nothing may be left out: Omit takes no column away and Pick
   * adds none, so Insert asks for the whole row.
   */
  awaited_acts: Table<
    {
      task_id: string;
    },
    never
  >;
  chat_conversation_clears: Table<
    {
      user_id: string;
      conversation_id: string;
      /**
       * Null lets a row exist for inbox_hidden alone, so finding a row doesn't yet mean that the
       * history was cleared.
       */
      cleared_at: string | null;
      inbox_hidden: boolean;
    },
    'cleared_at' | 'inbox_hidden'
  >;
  /**
   * Only priv_wrapped must be given. user_id may be left out, whereas chat_conversation_clears and
   * conversation_reads insist on it.
   */
  chat_identity_backups: Table<
    {
      user_id: string;
      priv_wrapped: string;
      updated_at: string;
    },
    'user_id' | 'updated_at'
  >;
  chat_message_hides: Table<
    {
      user_id: string;
      message_id: string;
    },
    never
  >;
  /**
   * A new message needs role and workspace_id. Even content may be left out, but it can't be null,
   * so a reader gets a string in any case.
   */
  chat_messages: Table<
    {
      id: string;
      role: 'user' | 'assistant';
      content: string;
      mode: string | null;
      proposed_actions: unknown;
      attachments: unknown;
      workspace_id: string;
      user_id: string;
      entity_type: string | null;
      entity_id: string | null;
      created_at: string;
      answers: string | null;
      word_not_found: string | null;
    },
    | 'id'
    | 'content'
    | 'mode'
    | 'proposed_actions'
    | 'attachments'
    | 'user_id'
    | 'entity_type'
    | 'entity_id'
    | 'created_at'
    | 'answers'
    | 'word_not_found'
  >;
  comments: Table<
    {
      id: string;
      workspace_id: string;
      entity_type: string;
      entity_id: string;
      /**
       * May be null while author_name may not: a comment can be shown with a name even where no
       * account stands behind it. Don't look the name up by this id alone.
       */
      author_id: string | null;
      author_name: string;
      content: string;
      /**
       * Null is the fourth case, a comment with none of these meanings, and also what a switch
       * over the three words has to allow for.
       */
      kind: 'solution' | 'conclusion' | 'unresolved' | null;
      attachments: unknown;
      created_at: string;
    },
    'id' | 'author_id' | 'content' | 'kind' | 'attachments' | 'created_at'
  >;
  conversation_notification_mutes: Table<
    {
      user_id: string;
      conversation_id: string;
    },
    'user_id'
  >;
  conversation_reads: Table<
    {
      user_id: string;
      conversation_id: string;
      /**
       * Must be given with every insert, although other time columns such as created_at may be
       * left out. The message id beside it may be null, so the time is the part a reader can rely
       * on.
       */
      last_read_at: string;
      last_read_message_id: string | null;
    },
    'last_read_message_id'
  >;
  deleted_items: Table<
    {
      /**
       * Required, unlike the id of most tables here: whoever stores a deleted item brings the id
       * along.
       */
      id: string;
      workspace_id: string;
      item: unknown;
      deleted_at: string;
    },
    'deleted_at'
  >;
  direct_chat_requests: Table<
    {
      id: string;
      from_id: string;
      to_id: string;
      /**
       * May be left out of a new request, but whoever reads it gets one of the three words and
       * never null.
       */
      status: 'pending' | 'accepted' | 'rejected';
      created_at: string;
      conversation_id: string;
    },
    'id' | 'status' | 'created_at'
  >;
  dm_calls: Table<
    {
      /**
       * The caller has to supply the id of a call, since it is not among the optional columns.
       */
      id: string;
      conversation_id: string;
      caller_id: string;
      callee_id: string;
      kind: string;
      caller_device: string | null;
      callee_device: string | null;
      started_at: string;
      answered_at: string | null;
      ended_at: string | null;
      /**
       * Null is a call without an outcome so far. The types don't tie this to answered_at or
       * ended_at, so a row with one of them set and the others null has to be handled.
       */
      outcome: 'completed' | 'missed' | 'declined' | 'cancelled' | 'failed' | 'busy' | null;
    },
    'caller_device' | 'callee_device' | 'started_at' | 'answered_at' | 'ended_at' | 'outcome'
  >;
  document_versions: Table<
    {
      id: string;
      document_id: string;
      workspace_id: string;
      snapshot: unknown;
      created_at: string;
    },
    'id' | 'created_at'
  >;
  documents: Table<
    {
      id: string;
      workspace_id: string;
      user_id: string | null;
      title: string;
      subtitle: string;
      content: string;
      format: string;
      /**
       * Can't be null, unlike photo_url in assets, so a comparison with null finds no document
       * without a file.
       */
      file_url: string;
      file_size: number;
      source_message: string;
      /**
       * Folders and documents share this table and this row shape. A query that wants only one of
       * them has to filter by this column, and so does any count.
       */
      is_folder: boolean;
      is_pinned: boolean;
      is_archived: boolean;
      /**
       * Null for a row without a parent. Nothing in the type rules out a loop, so code that walks
       * up the chain needs its own way to stop.
       */
      parent_id: string | null;
      created_at: string;
      updated_at: string;
    },
    | 'id'
    | 'user_id'
    | 'subtitle'
    | 'content'
    | 'format'
    | 'file_url'
    | 'file_size'
    | 'source_message'
    | 'is_folder'
    | 'is_pinned'
    | 'is_archived'
    | 'parent_id'
    | 'created_at'
    | 'updated_at'
  >;
  doroz_requests: Table<
    {
      /**
       * Must be given along with user_id, so the sender knows the id of a request before the row
       * exists.
       */
      id: string;
      user_id: string;
      status: 'running' | 'done' | 'failed';
      /**
       * May be absent whatever the status says: the type doesn't promise a response for 'done',
       * nor its lack for 'failed'.
       */
      response: unknown;
      ready_at: string;
      created_at: string;
    },
    'status' | 'response' | 'ready_at' | 'created_at'
  >;
  ended_memberships: Table<
    {
      member_id: string;
      workspace_id: string;
      by_member: boolean;
    },
    never
  >;
  /**
   * Has no id of its own; a row is told apart by entity_type, entity_id and user_id. A change or
   * deletion that filters by entity_id alone touches every assignee of that entity.
   */
  entity_assignees: Table<
    {
      entity_type: string;
      entity_id: string;
      user_id: string;
      workspace_id: string;
      status: 'pending' | 'accepted' | 'declined';
      /**
       * Separate from status: one column tells whether the person took the work on, the other how
       * it ended. A refusal is 'declined' in status, not 'failed' here.
       */
      outcome: 'done' | 'failed' | null;
      outcome_note: string;
      outcome_at: string | null;
      assigned_by: string | null;
      assigned_at: string;
      nudged_at: string | null;
      escalated_at: string | null;
    },
    'status' | 'outcome' | 'outcome_note' | 'outcome_at' | 'assigned_by' | 'assigned_at' | 'nudged_at' | 'escalated_at'
  >;
  /**
   * A new movement needs workspace_id, event_type and quantity_change. The item itself is
   * optional, by id as well as by name, so a list of movements has to cope with both being null.
   */
  inventory_events: Table<
    {
      id: string;
      workspace_id: string;
      asset_id: string | null;
      asset_name: string | null;
      event_type: string;
      quantity_change: number;
      source_location: string;
      target_location: string;
      note: string;
      silent: boolean;
      user_id: string | null;
      task_id: string | null;
      created_at: string;
      deleted_item: unknown;
      takes_back: string | null;
      task_item_id: string | null;
      /**
       * Null for a movement that stands alone. A half may still have a null other_half_id as far
       * as the type goes, so check that id before looking for the partner.
       */
      half_of: 'transfer' | 'relocation' | 'payment' | 'reduction' | null;
      other_half_id: string | null;
    },
    | 'id'
    | 'asset_id'
    | 'asset_name'
    | 'source_location'
    | 'target_location'
    | 'note'
    | 'silent'
    | 'user_id'
    | 'task_id'
    | 'created_at'
    | 'deleted_item'
    | 'takes_back'
    | 'task_item_id'
    | 'half_of'
    | 'other_half_id'
  >;
  memory_events: Table<
    {
      id: string;
      workspace_id: string;
      user_id: string | null;
      event_type: string;
      title: string;
      description: string;
      note: string;
      is_pinned: boolean;
      is_archived: boolean;
      created_at: string;
    },
    'id' | 'user_id' | 'description' | 'note' | 'is_pinned' | 'is_archived' | 'created_at'
  >;
  notifications: Table<
    {
      id: string;
      user_id: string;
      /**
       * A closed list, so a switch over it can be checked for completeness by the compiler. The
       * procedure notify_workspace_members takes its p_type as a plain string, and there a
       * misspelt word passes unnoticed.
       */
      type:
        | 'task'
        | 'task_assigned'
        | 'assignment_nudge'
        | 'assignment_escalation'
        | 'assignment_accepted'
        | 'assignment_declined'
        | 'inventory_created'
        | 'direct_message'
        | 'team_chat_message'
        | 'chat_invite'
        | 'team_invite'
        | 'team_application'
        | 'chat_invite_accepted'
        | 'problem_assigned'
        | 'dm_call'
        | 'app_update';
      entity_type: string | null;
      entity_id: string | null;
      workspace_id: string | null;
      title: string;
      body: string;
      is_read: boolean;
      created_at: string;
      actor_id: string | null;
    },
    'id' | 'entity_type' | 'entity_id' | 'workspace_id' | 'title' | 'body' | 'is_read' | 'created_at' | 'actor_id'
  >;
  pending_actions: Table<
    {
      id: string;
      type: string;
      payload: unknown;
      /**
       * Text and not a number: comparing it with a threshold such as 0.8 is a type error, and two
       * values compare by letters.
       */
      confidence: string | null;
      message: string | null;
      status: 'pending' | 'confirmed' | 'done' | 'failed' | 'rejected';
      result: unknown;
      message_id: string | null;
      workspace_id: string;
      user_id: string;
      created_at: string;
      shown_first: boolean;
    },
    | 'id'
    | 'payload'
    | 'confidence'
    | 'message'
    | 'status'
    | 'result'
    | 'message_id'
    | 'user_id'
    | 'created_at'
    | 'shown_first'
  >;
  /**
   * id is required because it is not made on insert, and invite_code is the only other column that
   * must be given.
   */
  profiles: Table<
    {
      id: string;
      full_name: string;
      nickname: string | null;
      /**
       * Has three states. A test for false misses null, so decide what null stands for where the
       * name is chosen, as with frequency_open below.
       */
      use_nickname: boolean | null;
      avatar_url: string | null;
      invite_code: string;
      block_chat_invites: boolean;
      block_team_invites: boolean;
      block_chat_share: boolean;
      hide_online: boolean;
      last_seen_at: string | null;
      onboarding_completed: boolean;
      chat_pubkey: string | null;
      company_id: string | null;
      frequency_open: boolean | null;
      created_at: string;
      updated_at: string;
    },
    | 'full_name'
    | 'nickname'
    | 'use_nickname'
    | 'avatar_url'
    | 'block_chat_invites'
    | 'block_team_invites'
    | 'block_chat_share'
    | 'hide_online'
    | 'last_seen_at'
    | 'onboarding_completed'
    | 'chat_pubkey'
    | 'company_id'
    | 'frequency_open'
    | 'created_at'
    | 'updated_at'
  >;
  push_tokens: Table<
    {
      token: string;
      user_id: string;
      /**
       * 'ios' and 'ios_voip' are separate platforms with a token each, so one device may account
       * for two rows.
       */
      platform: 'web' | 'android' | 'ios' | 'ios_voip';
      updated_at: string;
      session_id: string | null;
    },
    'updated_at' | 'session_id'
  >;
  tasks: Table<
    {
      id: string;
      workspace_id: string;
      user_id: string | null;
      title: string;
      description: string | null;
      /**
       * Plain text, as is priority, although the status in entity_assignees is a closed list. The
       * compiler won't notice when the words of the two are mixed up.
       */
      status: string;
      priority: string;
      /**
       * A single assignee on the task itself, while entity_assignees can hold several for the same
       * entity. The types don't keep the two in step.
       */
      assignee_id: string | null;
      assignee_name: string | null;
      due_date: string | null;
      estimated_hours: number | null;
      checklist: unknown;
      repeat_rule: unknown;
      depends_on: string[] | null;
      is_pinned: boolean;
      is_archived: boolean;
      repeat_source_id: string | null;
      created_at: string;
      /**
       * Hand this string on as it was read when a procedure asks for the expected time: a trip
       * through Date can lose the digits below a millisecond, and the two would no longer match.
       */
      updated_at: string;
    },
    | 'id'
    | 'user_id'
    | 'description'
    | 'status'
    | 'priority'
    | 'assignee_id'
    | 'assignee_name'
    | 'due_date'
    | 'estimated_hours'
    | 'checklist'
    | 'repeat_rule'
    | 'depends_on'
    | 'is_pinned'
    | 'is_archived'
    | 'repeat_source_id'
    | 'created_at'
    | 'updated_at'
  >;
  team_chat_messages: Table<
    {
      id: string;
      conversation_id: string;
      workspace_id: string | null;
      author_id: string;
      author_name: string;
      ciphertext: string;
      /**
       * Decryption needs the very nonce that the text was encrypted with. Update lets either
       * column change alone, so an edit has to write both together or the message becomes
       * unreadable.
       */
      nonce: string;
      created_at: string;
      edited_at: string | null;
      /**
       * A deleted message can still come back as a row with this time set, and its ciphertext is
       * typed as present. Readers have to filter by this column.
       */
      deleted_at: string | null;
      ephemeral_mode: string | null;
      ephemeral_ttl_seconds: number | null;
      ephemeral_media_kind: string | null;
      ephemeral_opened_at: string | null;
      ephemeral_opened_by: string | null;
      ephemeral_expires_at: string | null;
      ephemeral_consumed_at: string | null;
      reactions: unknown;
      notify_preview: string | null;
      call_event_id: string | null;
      movement_id: string | null;
    },
    | 'id'
    | 'workspace_id'
    | 'created_at'
    | 'edited_at'
    | 'deleted_at'
    | 'ephemeral_mode'
    | 'ephemeral_ttl_seconds'
    | 'ephemeral_media_kind'
    | 'ephemeral_opened_at'
    | 'ephemeral_opened_by'
    | 'ephemeral_expires_at'
    | 'ephemeral_consumed_at'
    | 'reactions'
    | 'notify_preview'
    | 'call_event_id'
    | 'movement_id'
  >;
  /**
   * One row for each person in a conversation, with the key wrapped for that person. Someone
   * without a row has nothing here to open the messages with.
   */
  team_conversation_keys: Table<
    {
      conversation_id: string;
      user_id: string;
      wrapped_key: string;
      wrapped_backup: string | null;
      updated_at: string;
    },
    'wrapped_backup' | 'updated_at'
  >;
  team_conversations: Table<
    {
      id: string;
      kind: string;
      workspace_id: string | null;
      /**
       * Both members and the workspace may be null and only kind is required, so check for null
       * before treating a conversation as one between two people.
       */
      member_lo: string | null;
      member_hi: string | null;
      updated_at: string;
      history_from: string | null;
    },
    'id' | 'workspace_id' | 'member_lo' | 'member_hi' | 'updated_at' | 'history_from'
  >;
  team_members: Table<
    {
      id: string;
      workspace_id: string;
      team_owner_id: string;
      member_id: string | null;
      /**
       * Rows that are 'pending' or 'applied' stand beside the 'active' ones, so a bare count of
       * rows gives more than the active members.
       */
      status: 'pending' | 'applied' | 'active';
      can_edit: boolean;
      /**
       * Null and an empty list are different values: null is no list at all, while an empty one
       * names no tab. A test of length alone would fail on null.
       */
      visible_tabs: string[] | null;
      uchastok: string | null;
      invite_code: string | null;
      invited_email: string | null;
      /**
       * Filled even for a row that is still 'pending', so it is no proof that somebody has joined;
       * status tells that.
       */
      joined_at: string;
    },
    'id' | 'member_id' | 'can_edit' | 'visible_tabs' | 'uchastok' | 'invite_code' | 'invited_email' | 'joined_at'
  >;
  workspaces: Table<
    {
      id: string;
      owner_id: string;
      type: 'personal' | 'team';
      /**
       * The word 'team' occurs here and in type, next to different alternatives. A workspace of
       * type 'team' may have the purpose 'family', so compare the right column.
       */
      purpose: 'family' | 'team' | null;
      name: string;
      description: string | null;
      avatar_url: string | null;
      ai_private: boolean;
      currency:
        | 'RUB'
        | 'USD'
        | 'EUR'
        | 'KZT'
        | 'BYN'
        | 'UAH'
        | 'AMD'
        | 'GEL'
        | 'UZS'
        | 'KGS'
        | 'AZN'
        | 'TJS'
        | 'MDL'
        | 'TRY'
        | 'CNY'
        | 'GBP';
      join_code: string | null;
      created_at: string;
      updated_at: string;
    },
    | 'id'
    | 'purpose'
    | 'description'
    | 'avatar_url'
    | 'ai_private'
    | 'currency'
    | 'join_code'
    | 'created_at'
    | 'updated_at'
  >;
};

export type Database = {
  public: {
    Tables: Tables;
    /**
     * An empty record: there is no view to select from, and the name of one is a type error.
     */
    Views: Record<never, never>;
    Functions: {
      accept_direct_chat_request: {
        Args: {
          /**
           * Null is allowed because the arguments of an SQL function carry no rule against it. It
           * doesn't mean that the procedure can do anything with null.
           */
          p_request_id: string | null;
        };
        Returns: string;
      };
      accept_team_invite: {
        Args: {
          p_invite_id: string | null;
        };
        Returns: string;
      };
      advance_card_status: {
        Args: {
          p_entity_type: string | null;
          p_entity_id: string | null;
          p_event: string | null;
        };
        Returns: string;
      };
      answer_assignment: {
        Args: {
          p_task_id: string | null;
          p_accept: boolean | null;
        };
        /**
         * Gives no data, so only the error in the response tells whether the call worked.
         */
        Returns: undefined;
      };
      answer_dm_call: {
        Args: {
          p_call_id: string | null;
          p_device_id: string | null;
        };
        /**
         * A list even where one call is asked for, and it may be empty. Check the first element
         * before using it.
         */
        Returns: Tables['dm_calls']['Row'][];
      };
      apply_to_team: {
        Args: {
          p_join_code: string | null;
        };
        Returns: string;
      };
      begin_ephemeral_chat_media: {
        Args: {
          p_message_id: string | null;
        };
        Returns: unknown;
      };
      block_chat_share_for: {
        Args: {
          /**
           * Read-only, so callers may pass lists they must not change as well as ordinary ones.
           */
          p_ids: readonly string[] | null;
        };
        Returns: {
          user_id: string;
          blocked: boolean;
        }[];
      };
      bulk_plan_tasks: {
        Args: {
          p_workspace_id: string | null;
          /**
           * Nothing about the shape of these tasks is checked by the compiler; a wrong field shows
           * up only when the procedure runs.
           */
          p_tasks: unknown;
          p_due: string | null;
          p_priority: string | null;
        };
        Returns: number;
      };
      can_edit_workspace: {
        Args: {
          p_workspace_id: string | null;
        };
        Returns: boolean;
      };
      can_exchange: {
        Args: {
          p_workspace_id: string | null;
        };
        Returns: boolean;
      };
      can_see_tab: {
        Args: {
          p_workspace_id: string | null;
          p_tab: string | null;
        };
        Returns: boolean;
      };
      cancel_dm_call: {
        Args: {
          /**
           * Takes the conversation, while answer_dm_call and end_dm_call take the call. Both ids
           * are strings, so the compiler won't notice a swap.
           */
          p_conversation_id: string | null;
        };
        Returns: undefined;
      };
      claim_conversation_e2ee_bootstrap: {
        Args: {
          p_conversation_id: string | null;
        };
        /**
         * False is an ordinary answer and not an error, so a caller has to read the data as well
         * as the error.
         */
        Returns: boolean;
      };
      clear_chat_history_for_me: {
        Args: {
          p_conversation_id: string | null;
        };
        Returns: undefined;
      };
      column_count: {
        Args: {
          p_table: string | null;
        };
        Returns: number;
      };
      configure_shared_workspace: {
        Args: {
          p_purpose: string | null;
          p_name: string | null;
        };
        Returns: string;
      };
      consume_ephemeral_chat_media: {
        Args: {
          p_message_id: string | null;
        };
        Returns: Tables['team_chat_messages']['Row'];
      };
      count_total_unread: {
        Args: {
          p_workspace_ids: readonly string[] | null;
        };
        Returns: number;
      };
      count_unread: {
        Args: {
          p_conversation_ids: readonly string[] | null;
        };
        /**
         * Untyped, unlike the plain number from count_total_unread, so the caller has to check the
         * shape before reading a count from it.
         */
        Returns: unknown;
      };
      decide_team_application: {
        Args: {
          p_row_id: string | null;
          p_accept: boolean | null;
        };
        Returns: undefined;
      };
      delete_direct_conversation: {
        Args: {
          p_conversation_id: string | null;
        };
        Returns: undefined;
      };
      delete_own_account: {
        /**
         * A procedure without arguments: a record whose values are never accepts no named value,
         * so it is called by its name alone.
         */
        Args: Record<PropertyKey, never>;
        Returns: undefined;
      };
      dm_call_peer_device_count: {
        Args: {
          p_conversation_id: string | null;
        };
        Returns: number;
      };
      end_dm_call: {
        Args: {
          p_call_id: string | null;
          p_device_id: string | null;
          /**
           * An open string, although the outcome column of dm_calls knows only six words. A
           * seventh compiles here and is first met by the database.
           */
          p_outcome: string | null;
        };
        Returns: Tables['dm_calls']['Row'][];
      };
      ensure_asset_sections: {
        Args: {
          p_workspace_id: string | null;
        };
        Returns: undefined;
      };
      ensure_team_group_conversation: {
        Args: {
          p_workspace_id: string | null;
        };
        Returns: string;
      };
      finalize_task_outcome: {
        Args: {
          p_task_id: string | null;
        };
        Returns: unknown;
      };
      finish_task: {
        Args: {
          p_task_id: string | null;
          p_outcome: string | null;
          p_reason: string | null;
          p_materials: unknown;
        };
        Returns: unknown;
      };
      fits_in_answer: {
        Args: {
          p_size: number | null;
        };
        Returns: boolean;
      };
      former_colleagues: {
        Args: {
          p_workspace_id: string | null;
        };
        Returns: {
          id: string;
          full_name: string;
        }[];
      };
      hide_team_chat_messages: {
        Args: {
          p_message_ids: readonly string[] | null;
        };
        Returns: undefined;
      };
      invite_direct_chat: {
        Args: {
          p_invite_code: string | null;
        };
        Returns: string;
      };
      invite_team_member: {
        Args: {
          p_invite_code: string | null;
          /**
           * The question mark says that the procedure has a default for this argument. Leaving it
           * out uses that default, while an explicit null is sent as null and replaces it.
           */
          p_workspace_id?: string | null;
        };
        Returns: string;
      };
      is_chat_declined: {
        Args: {
          p_conversation_id: string | null;
        };
        Returns: boolean;
      };
      is_other_creator: {
        Args: {
          p_new: string | null;
          p_old: string | null;
        };
        Returns: boolean;
      };
      is_workspace_owner: {
        Args: {
          p_workspace_id: string | null;
        };
        Returns: boolean;
      };
      lines_moved: {
        Args: {
          p_task_ids: readonly string[] | null;
        };
        Returns: {
          movement_id: string;
          /**
           * Tells which of the requested tasks a line belongs to, since many are asked about at
           * once. The similar moved_materials takes a single task and has no such column.
           */
          task_id: string;
          asset_id: string;
          event_type: string;
          source_location: string;
          target_location: string;
          quantity: number;
          asset_name: string;
          created_at: string;
        }[];
      };
      log_activity: {
        Args: {
          p_entity_type: string | null;
          p_entity_id?: string | null;
          /**
           * May be left out here, although a row of activity_log can't do without an action.
           */
          p_action?: string | null;
          p_title?: string | null;
          p_details?: unknown;
          p_author_name?: string | null;
        };
        Returns: undefined;
      };
      log_dm_call_event: {
        Args: {
          p_call_id: string | null;
          p_conversation_id: string | null;
          p_caller_id: string | null;
          p_kind: string | null;
          p_outcome: string | null;
          p_started_at: string | null;
          /**
           * In seconds, whereas differences between JavaScript dates come in milliseconds: a call
           * of 90000 ms is passed as 90.
           */
          p_duration_sec: number | null;
          p_device_id?: string | null;
        };
        Returns: Tables['team_chat_messages']['Row'];
      };
      move_section: {
        Args: {
          p_section_id: string | null;
          p_shown: readonly string[] | null;
          p_step: number | null;
        };
        Returns: Tables['asset_sections']['Row'][];
      };
      moved_materials: {
        Args: {
          p_task_id: string | null;
        };
        Returns: {
          asset_id: string;
          event_type: string;
          source_location: string;
          target_location: string;
          asset_name: string;
          quantity: number;
        }[];
      };
      my_dm_calls: {
        Args: {
          p_call_id?: string | null;
        };
        Returns: Tables['dm_calls']['Row'][];
      };
      notify_workspace_members: {
        Args: {
          p_workspace_id: string | null;
          p_type: string | null;
          p_title: string | null;
          p_body: string | null;
          p_entity_type?: string | null;
          p_entity_id?: string | null;
        };
        Returns: undefined;
      };
      nudge_stale_assignments: {
        Args: Record<PropertyKey, never>;
        Returns: undefined;
      };
      open_or_create_direct_chat: {
        Args: {
          p_other: string | null;
        };
        Returns: string;
      };
      place_item: {
        Args: {
          p_asset_id: string | null;
          p_ids: readonly string[] | null;
          p_section_id?: string | null;
        };
        Returns: undefined;
      };
      reject_direct_chat_request: {
        Args: {
          p_request_id: string | null;
        };
        Returns: undefined;
      };
      reject_team_invite: {
        Args: {
          p_invite_id: string | null;
        };
        Returns: undefined;
      };
      remove_team_member: {
        Args: {
          p_row_id: string | null;
        };
        Returns: undefined;
      };
      report_assignee_outcome: {
        Args: {
          p_task_id: string | null;
          p_outcome: string | null;
          p_reason: string | null;
        };
        Returns: unknown;
      };
      respond_to_assignment: {
        Args: {
          p_entity_type: string | null;
          p_entity_id: string | null;
          p_accept: boolean | null;
        };
        Returns: undefined;
      };
      retry_task_assignee: {
        Args: {
          p_task_id: string | null;
          p_user_id: string | null;
        };
        Returns: unknown;
      };
      reveal_chat_inbox: {
        Args: {
          p_conversation_id: string | null;
        };
        Returns: undefined;
      };
      ring_dm_call: {
        Args: {
          p_conversation_id: string | null;
          p_kind: string | null;
          p_started_at: string | null;
          /**
           * May be left out, and the procedure answers with a string either way, so use the answer
           * rather than assume that an id passed in was taken.
           */
          p_call_id?: string | null;
        };
        Returns: string;
      };
      rotate_team_chat_keys: {
        Args: {
          p_workspace_id: string | null;
          p_member_id?: string | null;
        };
        Returns: undefined;
      };
      rotate_team_join_code: {
        Args: {
          p_workspace_id: string | null;
        };
        Returns: string;
      };
      save_completed_task_act: {
        Args: {
          p_task_id: string | null;
          /**
           * Lets the procedure compare the task the caller saw with the one stored now, so pass
           * updated_at from the same read that the content was made from.
           */
          p_expected_updated_at: string | null;
          p_content: string | null;
          p_file_size: number | null;
          p_language?: string | null;
        };
        /**
         * A single object and not a list, unlike the results of search_workspace. The flag created
         * has to be read apart from the id, which comes in both cases.
         */
        Returns: {
          id: string;
          created: boolean;
        };
      };
      search_workspace: {
        Args: {
          p_workspace_id: string | null;
          p_query: string | null;
        };
        Returns: {
          kind: string;
          id: string;
          title: string;
          subtitle: string;
        }[];
      };
      set_entity_assignees: {
        Args: {
          p_entity_type: string | null;
          p_entity_id: string | null;
          /**
           * The list goes over whole, in one call for the entity. Null and an empty list both
           * compile, so make sure which of them is meant.
           */
          p_user_ids: readonly string[] | null;
        };
        Returns: undefined;
      };
      set_task_checklist_item: {
        Args: {
          p_task_id: string | null;
          p_item_id: string | null;
          /**
           * The state the caller believes the item to be in, next to the wanted one in p_done.
           * Ticking an open item passes false here and true there.
           */
          p_expected: boolean | null;
          p_done: boolean | null;
        };
        Returns: Tables['tasks']['Row'];
      };
      set_team_member_visible_tabs: {
        Args: {
          p_team_member_id: string | null;
          p_tabs: readonly string[] | null;
        };
        Returns: string[];
      };
      set_workspace_avatar: {
        Args: {
          p_workspace_id: string | null;
          p_url: string | null;
        };
        Returns: undefined;
      };
      set_workspace_currency: {
        Args: {
          p_workspace_id: string | null;
          p_currency: string | null;
        };
        Returns: undefined;
      };
      set_workspace_description: {
        Args: {
          p_workspace_id: string | null;
          p_description: string | null;
        };
        Returns: undefined;
      };
      soft_delete_team_chat_message: {
        Args: {
          p_message_id: string | null;
        };
        Returns: undefined;
      };
      soft_delete_team_chat_messages: {
        Args: {
          p_message_ids: readonly string[] | null;
        };
        Returns: undefined;
      };
      tasks_awaiting_acts: {
        Args: Record<PropertyKey, never>;
        Returns: {
          id: string;
          workspace_id: string;
        }[];
      };
      team_exchange: {
        Args: {
          p_workspace_id: string | null;
          p_provider: string | null;
          p_source: string | null;
          p_entity: string | null;
          p_mode: string | null;
          /**
           * Neither the rows nor the answer have a type, and p_mode is plain text, so the compiler
           * can't tell which rows belong to which mode.
           */
          p_rows?: unknown;
          p_token?: string | null;
          p_request_id?: string | null;
        };
        Returns: unknown;
      };
      toggle_team_chat_reaction: {
        Args: {
          p_message_id: string | null;
          p_emoji: string | null;
          p_is_on?: boolean | null;
        };
        Returns: unknown;
      };
      touch_my_last_seen: {
        Args: Record<PropertyKey, never>;
        Returns: string;
      };
      upsert_push_token: {
        /**
         * Asks for no user, although a row of push_tokens must have one: the caller can't name the
         * owner here.
         */
        Args: {
          p_token: string | null;
          p_platform: string | null;
        };
        Returns: undefined;
      };
      vudo_all_my_notifications_read: {
        Args: Record<PropertyKey, never>;
        Returns: undefined;
      };
      vudo_chat_notifications_read: {
        Args: {
          p_entity_id: string | null;
        };
        Returns: undefined;
      };
      vudo_conversation_read: {
        Args: {
          p_conversation_id: string | null;
          p_message_id: string | null;
        };
        Returns: undefined;
      };
      vudo_entity_notifications_read: {
        Args: {
          p_entity_id: string | null;
        };
        Returns: undefined;
      };
      warehouse_portions: {
        Args: {
          p_workspace_id: string | null;
          p_list: string | null;
          p_names: readonly string[] | null;
        };
        Returns: unknown;
      };
      warehouse_versions: {
        Args: {
          p_workspace_id: string | null;
          /**
           * Has no default, so every caller has to say whether movements are wanted. The answer is
           * untyped in both cases and must be checked before use.
           */
          p_with_movements: boolean | null;
        };
        Returns: unknown;
      };
    };
  };
};
