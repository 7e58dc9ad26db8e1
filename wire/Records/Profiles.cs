namespace Vantor.Online;

public sealed class ProfileRow
{
    public string? username;
    public int tag;
}

/// <summary>What anyone may see of a driver. The four figures after <see cref="has_card"/> count only with it.</summary>
public sealed class ProfileCard
{
    public string? id, handle;
    public int tag;
    public string? country_code;
    public bool has_card;
    public int level = -1, distance_km = -1, career_stars = -1;
    public long since_unix;
    public string? car_id, snapshot;
    public int elo = -1;
    public int records, badge;
    public int[] badges = [];
}

public struct PublishProfileCardRequest
{
    public int p_level, p_distance_km, p_career_stars;
    public long p_since_unix;
}

public sealed class MyBadges
{
    public int[] codes = [];
    public int worn;
}

public struct PublishBadgesRequest
{
    public int[] p_codes;
}

public struct WearBadgeRequest
{
    public int? p_code;    // null takes the badge off
}
