/*
 * Creates anonymous logins and proves them with a pair of random tokens. Signing up makes a player
 * and a login, and refreshing finds the login by its refresh token; both end in Issue, which
 * replaces the stored hashes and returns the new tokens. Later calls are matched to a login by the
 * hash of their access token.
 */
namespace Vantor.Server;

/// <summary>Signing up and staying signed in. Tokens are random and stored only as hashes.</summary>
public static class Logins
{
    const int AccessSeconds = 3600;
    const string Bearer = "Bearer ";

    /// <summary>The login that the header proves.</summary>
    public static string? Authenticate(Sql sql, string? authorization, long now)
    {
        // Covers a missing header as well as another scheme.
        if (authorization?.StartsWith(Bearer) != true) return null;
        return sql.One<string>($"""
            select l.id from logins l join players p on p.id = l.player
            where l.access_hash = {Digest.Sha256Hex(authorization[Bearer.Length..])} and l.access_until > {now} and p.banned = 0
            """);
    }

    public static SupabaseAuthResponse SignUp(Call call)
    {
        string login = Guid.NewGuid().ToString(), player = Guid.NewGuid().ToString();
        call.Sql.Run($"insert into players (id) values ({player})");
        // The row must exist before Issue runs, because Issue fills in the hashes with an update.
        call.Sql.Run($"insert into logins values ({login}, {player}, '', 0, '', '', 0, {call.Now})");
        return Issue(call, login, call.Now, usedHash: "");
    }

    /// <summary>The token just used stays good until its successor is used, so a lost answer is harmless.</summary>
    public static SupabaseAuthResponse Refresh(Call call)
    {
        if (call.Request.Query["grant_type"] != "refresh_token") throw Refusal.InvalidRequest;
        // Either hash will do. If R1 brought R2 but the answer was lost, R1 still works and brings
        // R3, which takes the place of R2. Once R3 is used, it becomes the previous token and R1
        // is refused.
        string used = Digest.Sha256Hex(call.Args.Text("refresh_token"));
        (string login, long created, int banned) = call.Sql.One<(string, long, int)>($"""
            select l.id, l.at, p.banned from logins l join players p on p.id = l.player where l.refresh_hash = {used}
              or l.previous_hash = {used}
            """);
        // Without a matching row the tuple holds its defaults, so the login is null.
        if (login == null) throw new Refusal("refresh_token_not_found");
        return banned == 0 ? Issue(call, login, created, used) : throw new Refusal("user_banned");
    }

    static SupabaseAuthResponse Issue(Call call, string login, long created, string usedHash)
    {
        string access = Digest.NewSecret(), refresh = Digest.NewSecret();
        // The clock and the stored limit are in milliseconds; the answer turns the limit back into
        // seconds.
        long until = call.Now + AccessSeconds * 1000;
        // A login has room for one access token, so the one before stops working at once, even if
        // its hour isn't over.
        call.Sql.Run($"""
            update logins set access_hash = {Digest.Sha256Hex(access)}, access_until = {until},
              refresh_hash = {Digest.Sha256Hex(refresh)}, previous_hash = {usedHash}
            where id = {login}
            """);
        return new SupabaseAuthResponse
        {
            access_token = access,
            token_type = "bearer",
            expires_in = AccessSeconds,
            expires_at = until / 1000,
            refresh_token = refresh,
            user = new()
            {
                id = login,
                aud = "authenticated",
                role = "authenticated",
                email = "",
                phone = "",
                created_at = Moments.Instant(created),
                is_anonymous = true,
            },
        };
    }
}
