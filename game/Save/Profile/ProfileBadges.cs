/*
 * Works out which badges the player holds from three sources: codes earned on the phone and kept
 * in the profile, codes reported by the server, and entitlements from ClubEconomy. The answer is
 * memoised in held, so whatever changes a source has to end in OnHeldChanged, which drops the memo
 * and raises Changed. Install hooks up the career and club events; career facts go through
 * RefreshEarned, which adds newly earned codes and commits them.
 */
using Vantor.Story;

namespace Vantor.Save;

/// <summary>The badges that the player holds, and the one that they wear.</summary>
public static class ProfileBadges
{
    static readonly SaveMemo<List<int>> held = new(() => [.. BadgeCatalog.All.Where(Holds).Select(badge => badge.Code)]);

    static List<int> serverCodes = [];

    static ProfileBadges() => GameLoop.Resetting += () => serverCodes = [];

    public static event Action? Changed;
    public static event Action? WornChanged;

    /// <summary>In the catalogue's order.</summary>
    public static IReadOnlyList<int> Held => held.Value;

    /// <summary>0 for none, also while the server does not vouch for the chosen one.</summary>
    public static int Worn => Holds(Profile.wornBadge) ? Profile.wornBadge : 0;

    public static IReadOnlyList<int> EarnedOnPhone => Profile.earnedBadges;

    static PlayerProfileSaveData Profile => SaveCoordinator.Data.profile;

    public static void Install()
    {
        // Taken off before it is put on, so a second Install does not make one event run the
        // handler twice.
        MapCareerEvents.EventsChanged -= OnFactsChanged;
        MapCareerEvents.EventsChanged += OnFactsChanged;
        ClubEconomy.Changed -= OnHeldChanged;
        ClubEconomy.Changed += OnHeldChanged;
    }

    public static bool Holds(int code) => held.Value.Contains(code);

    public static bool ServerHolds(int code) => serverCodes.Contains(code);

    public static bool RuleMet(BadgeRule rule) => rule == BadgeRule.StoryComplete && MapCareerEvents.StoryComplete;

    /// <summary>0 takes the badge off.</summary>
    public static bool Wear(int code)
    {
        if (code != 0 && !Holds(code)) return false;
        // Wearing the same badge again succeeds without a commit or an event.
        if (code == Profile.wornBadge) return true;
        Profile.wornBadge = code;
        SaveCoordinator.RequestCommit(SaveReason.Profile);
        Changed.Raise();
        WornChanged.Raise();
        return true;
    }

    public static void RefreshEarned()
    {
        int before = Profile.earnedBadges.Count;
        foreach (var badge in BadgeCatalog.All)
        {
            // A null entry is skipped here too, as its Proof is then null and so not Phone.
            if (badge?.Proof != BadgeProof.Phone || Profile.earnedBadges.Contains(badge.Code) || !RuleMet(badge.Rule)) continue;
            Profile.earnedBadges.Add(badge.Code);
            Log.Info($"[Badges] Earned {badge.DisplayName} ({badge.Code}).");
        }
        if (Profile.earnedBadges.Count == before) return;
        SaveCoordinator.RequestCommit(SaveReason.Profile);
        OnHeldChanged();
    }

    public static void SetServerCodes(IEnumerable<int> codes)
    {
        List<int> reported = [.. codes ?? []];
        // Sorted first, so [3, 1] after [1, 3] changes nothing, while [1, 1] after [1] does count
        // as a change.
        if (reported.Order().SequenceEqual(serverCodes.Order())) return;
        serverCodes = reported;
        OnHeldChanged();
    }

    public static void OnHeldChanged()
    {
        held.Invalidate();
        Changed.Raise();
    }

    public static void OnFactsChanged() => RefreshEarned();

    static bool Holds(BadgeDefinition badge)
    {
        // Rejects null and codes below 1, as 0 stands for no badge.
        if (badge is not { Code: > 0 }) return false;
        if (badge.Proof == BadgeProof.Phone) return Profile.earnedBadges.Contains(badge.Code);
        return ServerHolds(badge.Code) || (!string.IsNullOrEmpty(badge.EntitlementId) && ClubEconomy.HasEntitlement(badge.EntitlementId));
    }
}
