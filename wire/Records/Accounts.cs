namespace Vantor.Online;

// In all wire records the field names are the names on the wire.

/// <summary>A refusal. Both texts hold the error's code.</summary>
public sealed class PostgrestError
{
    public string? code, message;
}

public sealed class AnonymousSignupRequest
{
    public AnonymousSignupMetadata? data;
}

public sealed class AnonymousSignupMetadata
{
    public string? client = "game", game = "vantor", platform, app_version, engine_version;
}

public sealed class RefreshRequest
{
    public string? refresh_token;
}

/// <summary>A session, after signing up or refreshing.</summary>
public sealed class SupabaseAuthResponse
{
    public string? access_token, token_type;
    public int expires_in;    // seconds
    public long expires_at;    // Unix seconds
    public string? refresh_token;
    public SupabaseUser? user;
}

public sealed class SupabaseUser
{
    public string? id, aud, role, email, phone, created_at;
    public bool is_anonymous;
}

/// <summary>The player that a device or a save folder turned out to be.</summary>
public sealed class BindResponse
{
    public string? player_id, outcome, username, error;
}

/// <summary>The server's view of an account.</summary>
public sealed class AccountSnapshot
{
    public string? player_id, username;
    public RankedStatus? ranked;
    public bool records_included;
    public MyTimeRow[]? times;
    public MyDriftScoreRow[]? drift_scores;
}

/// <summary>Which builds may go online, and what the server has switched off.</summary>
public sealed class ClientConfig
{
    public int min_online_build, latest_build;
    public string? store_url;
    public int records_epoch;
    public RecordReset[]? record_resets;
    public bool maintenance;
    public string[]? features_off;
}

/// <summary>When the boards of a stage were emptied.</summary>
public sealed class RecordReset
{
    public string? k;    // record key
    public long t, d;    // Unix seconds for the time and the drift board; 0 is never
}

public sealed class SetLocaleRequest
{
    public string? p_country, p_region, p_region_name;
}

public sealed class SetUsernameRequest
{
    public string? new_username;
}
