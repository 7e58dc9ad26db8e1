/*
 * Reads and publishes the player's licence card, and keeps the badges in step with the server.
 * FetchProfileCard serves any driver's card from the cache or the network, while the two sync
 * routines send the player's own figures and badges. Each remembers per account what it last
 * published, so that unchanged data is not sent again. Badges held by the server go into
 * ProfileBadges and into a cache that LoadBadgeCache restores.
 */
using Vantor.Story;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// The public licence card and the badges on it.
public sealed partial class SupabaseBootstrap
{
    const string ProfileCardSyncPrefix = "Vantor.ProfileCard.Sync.", BadgePublishPrefix = "Vantor.Badges.Published.";
    const string BadgeCacheKey = "badges.mine";
    const long ProfileCardMinIntervalSeconds = 600, ProfileCardFreshSeconds = 600;

    bool badgeCacheLoaded;

    /// <summary>
    /// Answers null when About knows no driver for the id. Otherwise the answer is a fresh cached
    /// card, a card from the server, or the old cached one when the server gives none.
    /// </summary>
    public void FetchProfileCard(string profileId, Action<ProfileCard?> onComplete, bool forceRefresh = false)
    {
        if (About(profileId) is not { } driver)
        {
            onComplete?.Invoke(null);
            return;
        }
        void Answer(ProfileCard? card)
        {
            // The server's copy of the player's own card may lag behind, so local figures are laid
            // over it before it is shown.
            if (card is { has_card: true } && profileId == OnlineOwnerId) BringUpToDate(card);
            onComplete?.Invoke(card);
        }

        string key = "card." + profileId;
        var cached = OnlineCache.Read<ProfileCard>(key, out long age);
        bool fresh = cached != null && age < ProfileCardFreshSeconds && !forceRefresh;
        // Without permission to read or a session, even a stale card is handed out, and null if
        // nothing was cached. This holds under forceRefresh too.
        if (fresh || !OnlineStatus.MayRead(OnlineFeature.Profile) || !SessionEstablished)
        {
            Answer(cached);
            return;
        }
        Call("get_profile_card", driver, response =>
        {
            var card = ReplyOf<ProfileCard>(response, Profile, "get_profile_card");
            OnlineCache.Write(key, card);
            Answer(card ?? cached);
        }, Profile);
    }

    public void LoadBadgeCache()
    {
        if (badgeCacheLoaded) return;
        // Set before the read, so an empty cache is not read again, and a later call cannot put
        // old codes over newer ones from the server.
        badgeCacheLoaded = true;
        if (OnlineCache.Read<MyBadges>(BadgeCacheKey)?.codes is { } codes) ProfileBadges.SetServerCodes(codes);
    }

    /// <summary>
    /// Figures are forced into fixed ranges before they are sent. Distance goes from metres to
    /// whole kilometres by cutting off the rest, so 12,900 m is 12 km.
    /// </summary>
    static PublishProfileCardRequest OwnCard() => new()
    {
        p_level = Math.Clamp(StoryEconomy.Level, 1, 999),
        p_distance_km = (int)Math.Clamp(PlayerStats.Data.distanceMeters / 1000, 0, 1_000_000),
        p_career_stars = Math.Clamp(CareerStars.Total, 0, 999),
        p_since_unix = LocalPlayerProfile.Profile.startedUnixSeconds,
    };

    /// <summary>The server hears of the player's own progress only now and then.</summary>
    static void BringUpToDate(ProfileCard own)
    {
        PublishProfileCardRequest now = OwnCard();
        (own.level, own.distance_km, own.career_stars) = (now.p_level, now.p_distance_km, now.p_career_stars);
    }

    IEnumerator SyncProfileCardRoutine()
    {
        // A card needs a claimed name tag, a signed-in user and a story profile. Without one of
        // them the step ends quietly and is not marked as failed.
        if (LocalPlayerProfile.Tag <= 0 || UserId.Length == 0 || !StorySave.HasProfile) yield break;
        PublishProfileCardRequest card = OwnCard();
        string stamp = $"{card.p_level}|{card.p_distance_km}|{card.p_career_stars}|{card.p_since_unix}";
        string key = ProfileCardSyncPrefix + OnlineOwnerId;
        long now = OnlineClock.NowUnix;
        // The stored entry is "stamp#time". An equal stamp ends the step; a different one must
        // wait until 600 seconds after the last attempt, so an attempt at 1000 blocks until 1600.
        // Math.Abs lets a clock that was set far back publish again.
        if (Preferences.GetString(CareerScope.Key(key)).Split('#') is [var published, var when]
            && (published == stamp || long.TryParse(when, out long at) && Math.Abs(now - at) < ProfileCardMinIntervalSeconds)) yield break;

        NetResponse response = NetResponse.None;
        yield return Ask("publish_profile_card", card, r => response = r, Profile);
        // A failed attempt is stored as "refused", which equals no stamp. The next pass therefore
        // tries again, but not before the interval is over.
        Remember(key, $"{(response.Ok ? stamp : "refused")}#{now}");
        if (response.Ok) Ok(Profile, $"Profile card published: level {card.p_level}, {card.p_distance_km} km.");
        else if (response.IsServerSide) MarkSyncStepFailed();
        else Warn(Profile, $"Profile card refused: {response.Text}");
    }

    IEnumerator SyncBadgesRoutine()
    {
        if (UserId.Length == 0) yield break;
        ProfileBadges.RefreshEarned();
        bool named = LocalPlayerProfile.Tag > 0;
        // Sorting makes the stamp independent of the order in which badges were earned: 7 and 3
        // give "3,7" either way.
        int[] earned = [.. ProfileBadges.EarnedOnPhone.Order()];
        string stamp = string.Join(',', earned), key = BadgePublishPrefix + OnlineOwnerId;

        NetResponse response = NetResponse.None;
        // The default "-" differs from every stamp, so the first publish takes place even when no
        // badge was earned.
        if (named && Preferences.GetString(CareerScope.Key(key), "-") != stamp)
        {
            yield return Ask("publish_badges", new PublishBadgesRequest { p_codes = earned }, r => response = r, Profile);
            syncPass.NoteResponse(response);
            // With the server failing or out of reach, asking for the held badges would be
            // pointless. A plain refusal goes on to that question.
            if (response.IsServerSide || response.Outcome == NetOutcome.Offline) yield break;
            if (response.Ok) Remember(key, stamp);
            else Warn(Profile, $"Badges refused: {response.Text}");
        }

        yield return Ask("get_my_badges", null, r => response = r, Profile);
        syncPass.NoteResponse(response);
        if (ReplyOf<MyBadges>(response, Profile, "get_my_badges") is not { codes: not null } held) yield break;
        OnlineCache.Write(BadgeCacheKey, held);
        ProfileBadges.SetServerCodes(held.codes);
        BadgeGifts.Apply();
        int worn = ProfileBadges.Worn;
        // The local choice wins over the server's. Taking a badge off (below 1) may be sent at
        // once, but a badge to wear must first be among those the server holds.
        if (named && worn != held.worn && (worn < 1 || ProfileBadges.ServerHolds(worn))) yield return WearBadgeRoutine(held, worn);
    }

    /// <summary>
    /// A code below 1 goes out as null, meaning no badge. The cached record changes only after the
    /// server agrees, so a refused change is still seen as a difference in the next pass.
    /// </summary>
    IEnumerator WearBadgeRoutine(MyBadges held, int code) =>
        Ask("set_worn_badge", new WearBadgeRequest { p_code = code < 1 ? null : code }, response =>
        {
            if (!response.Ok)
            {
                Warn(Profile, $"Worn badge refused: {response.Text}");
                return;
            }
            held.worn = code;
            OnlineCache.Write(BadgeCacheKey, held);
            Ok(Profile, $"Worn badge set to {code}.");
        }, Profile);
}
