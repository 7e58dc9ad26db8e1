namespace Vantor.Online;

/// <summary>All that the friends screen shows.</summary>
public sealed class FriendsSnapshot
{
    public bool allow_requests = true;
    public FriendEntry[]? friends, incoming, outgoing, blocked;
    public FriendNews[]? news;
    public string? news_seen_at, my_showcase_car;
    public bool my_showcase_picked;
    public FriendRespect[]? respects;

    /// <summary>What the player has not been told yet. Moments are written so that texts compare like them.</summary>
    public FriendNews[] FreshNews => [.. (news ?? []).Where(item => string.CompareOrdinal(item.at, news_seen_at) > 0)];

    public bool IsFriend(string? id) => !string.IsNullOrEmpty(id) && friends != null && friends.Any(friend => friend.id == id);
}

public sealed class FriendEntry
{
    public string? id, handle, since, at;
    public string? last_raced;    // yyyy-MM-dd
    public int elo = -1;    // -1 is unrated
    public string? car_id, snapshot;
    public int level;
}

/// <summary>A friend has beaten one of the player's records.</summary>
public sealed class FriendNews
{
    public string? friend_id, handle, kind, track_id, car_id;
    public int their_value, my_value;    // milliseconds or points
    public string? ghost_path, car_snapshot, country_code, at;
}

public sealed class FriendRespect
{
    public string? id, handle, subject, at;
    public string? car_id;    // the one that stood on the player's card then
}

public sealed class DailyFriendsSnapshot
{
    public string? event_id, track_id;
    public DailyFriendRow[]? today, week;
}

public sealed class DailyFriendRow
{
    public string? id, handle;
    public int finish_time_ms, days, best_rank;
    public bool is_me;
}

/// <summary>A two-player session that a friend hosts.</summary>
public sealed class FriendLobby
{
    public string? host, handle, join_code, track_id, mode_id;
    public bool invited;
    public string? expires_at;
}
