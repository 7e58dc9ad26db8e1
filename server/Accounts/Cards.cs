/*
 * Stores the figures that a game reports for its player's licence card, and builds the card that
 * others see. Badges lie in a table of their own: granting adds a row, and wearing one writes its
 * code to the player after checking that it is held. The card and the player's own list read
 * badges through the same query.
 */
namespace Vantor.Server;

/// <summary>The public licence card and its badges.</summary>
public static class Cards
{
    const int MostBadges = 64;

    public static object? Publish(Call call)
    {
        Args args = call.Args;
        // Figures out of range are pulled to the nearest bound, so level 1500 is stored as 999.
        // The clock runs in milliseconds and "since" in seconds, hence the division, which also
        // rules out a date in the future.
        call.Sql.Run($"""
            update players set has_card = 1, level = {args.Clamped("p_level", 1, 999)},
              distance_km = {args.Clamped("p_distance_km", 0, 1_000_000)},
              stars = {args.Clamped("p_career_stars", 0, 999)}, since = {Math.Clamp(args.Long("p_since_unix"), 0, call.Now / 1000)}
            where id = {call.Me.id}
            """);
        return null;
    }

    public static ProfileCard Get(Call call)
    {
        Player driver = Friendships.VisibleTo(call, Player.ById(call.Sql, call.Args.Id("p_profile_id")));
        // The rating shows as -1 until the player has qualified. Records are counted on the boards
        // for all cars, so a track driven in three cars counts once for times.
        return new ProfileCard
        {
            id = driver.id,
            handle = driver.handle,
            tag = driver.tag,
            country_code = driver.country,
            has_card = driver.has_card,
            level = driver.level,
            distance_km = driver.distance_km,
            career_stars = driver.stars,
            since_unix = driver.since,
            car_id = driver.car,
            snapshot = driver.snapshot,
            elo = driver.qualified ? driver.elo : -1,
            records = call.Sql.Count($"records r join boards b on b.id = r.board where r.player = {driver.id} and b.car = {Board.AllCars}"),
            badge = driver.badge,
            badges = BadgesOf(call.Sql, driver.id),
        };
    }

    /// <summary>Only badges that a device can prove are taken at its word.</summary>
    public static object? PublishBadges(Call call)
    {
        // Codes that the catalogue doesn't list as provable on the device are passed over without
        // an error, and the others are still granted.
        foreach (int code in call.Args.Ints("p_codes", MostBadges))
            if (call.Catalogue.badges.Contains(new(code, provenOnDevice: true))) Grant(call.Sql, call.Me.id, code);
        return null;
    }

    public static MyBadges MyBadges(Call call) => new() { codes = BadgesOf(call.Sql, call.Me.id), worn = call.Me.badge };

    public static object? Wear(Call call)
    {
        // Code 0, or none at all, takes the badge off, and so skips the check that it is held.
        int code = call.Args.Has("p_code") ? call.Args.Int("p_code") : 0;
        if (code != 0 && !BadgesOf(call.Sql, call.Me.id).Contains(code)) throw new Refusal("badge_not_held");
        call.Sql.Run($"update players set badge = {code} where id = {call.Me.id}");
        return null;
    }

    /// <summary>
    /// Granting a badge twice leaves one row, so callers needn't check first.
    /// </summary>
    public static void Grant(Sql sql, string player, int code) =>
        sql.Run($"insert into badges values ({player}, {code}) on conflict do nothing");

    static int[] BadgesOf(Sql sql, string player) => sql.All<int>($"select code from badges where player = {player} order by code");
}
