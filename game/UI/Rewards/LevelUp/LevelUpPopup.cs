using Vantor.App;
using Vantor.Story;

namespace Vantor.UI.Rewards;

/// <summary>Has every new level celebrated once: when it is reached, or later if the game was left before it had been seen.</summary>
public static class LevelUpPopup
{
    public const string ResourcePath = "UI/Menu/Screens/LevelUpScreen";

    const int FirstRise = 2;

    // The recovery asks for them in every frame.
    static readonly Dictionary<int, string> Receipts = new() { [FirstRise] = EarlyCareerReceipts.Level2UnlockSeen };

    public static bool Available => EnsureHost() != null;
    public static int PendingCount => LevelUpScreenView.Instance?.PendingCount ?? 0;

    /// <summary>A level-up shows or waits, so nothing else should ask for the player's attention.</summary>
    public static bool IsBusy => LevelUpScreenView.Instance is { Visible: true } || PendingCount > 0;

    static bool KeepsReceipts => StorySave.HasProfile && PrologueProgress.Complete
        && (EarlyCareerReceipts.DesignVersion != 0 || EarlyCareerReceipts.HasGrant(EarlyCareerReceipts.Level2XpGrant));

    public static void Bootstrap()
    {
        StoryEconomy.LeveledUp -= OnLeveledUp;
        StoryEconomy.LeveledUp += OnLeveledUp;
        EnsureHost();
    }

    public static LevelUpScreenView? EnsureHost()
    {
        if (LevelUpScreenView.Instance == null)
            RewardOverlays.Create<LevelUpScreenView>(ResourcePath, "GlobalLevelUpScreen", nameof(LevelUpPopup))?.Bind();
        return LevelUpScreenView.Instance;
    }

    public static bool Show(int fromLevel, int toLevel, float settleFill, Action? dismissed = null) =>
        Show(new LevelUpRequest(fromLevel, toLevel, settleFill, gold: 0), dismissed);

    public static bool Show(LevelUpRequest request, Action? dismissed = null)
    {
        if (EnsureHost() is { } host) return host.Enqueue(request, dismissed);
        Log.Warning("[LevelUpPopup] The global level-up screen could not be created.");
        return false;
    }

    public static void HideAll() => LevelUpScreenView.Instance?.HideImmediate();

    public static string SeenReceipt(int level) =>
        Receipts.TryGetValue(level, out string? id) ? id : Receipts[level] = $"progression.level_unlock_seen.{level}";

    public static void Acknowledge(LevelUpRequest request) => SaveCoordinator.Transact(SaveReason.Onboarding, () =>
    {
        for (int level = Math.Max(FirstRise, request.FromLevel + 1); level <= request.ToLevel; level++)
            EarlyCareerReceipts.RecordReceipt(SeenReceipt(level));
    });

    /// <summary>Queues the levels that are in the save but were never shown.</summary>
    public static void RecoverPending()
    {
        if (!KeepsReceipts) return;
        int reached = StoryEconomy.Level, seen = reached;
        while (seen >= FirstRise && !WasSeen(seen)) seen--;
        if (seen < reached) Show(LevelUpRequest.FromEconomy(seen, reached));
    }

    /// <summary>Those that the rise opens, and those whose level it meets while the story still holds them closed.</summary>
    public static List<FeatureId> UnlockFeatures(int fromLevel, int toLevel)
    {
        var context = EarlyCareerContext.FromSave() with { Overrides = StoryOverride.None };
        return [.. Enum.GetValues<FeatureId>().Where(feature =>
        {
            FeatureDecision before = FeatureAccess.Resolve(feature, context with { Level = fromLevel });
            FeatureDecision after = FeatureAccess.Resolve(feature, context with { Level = toLevel });
            return (!before.CanOpen && after.CanOpen) || (before.RequiredLevel >= 1 && after.RequiredLevel == 0);
        })];
    }

    public static string FeatureLabel(FeatureId feature) => feature switch
    {
        FeatureId.GaragePaintBasic => "BASIC PAINT",
        FeatureId.GaragePaintAdvanced => "ADVANCED PAINT",
        FeatureId.GarageWheels => "WHEELS",
        FeatureId.GaragePerformanceParts => "PERFORMANCE PARTS",
        FeatureId.GarageStickers => "STICKERS",
        FeatureId.GarageAdvanced => "ADVANCED GARAGE",
        FeatureId.MainMenu => "MAIN MENU",
        FeatureId.PlayMap => "CAREER MAP",
        FeatureId.PlayCustom => "CUSTOM RACE",
        FeatureId.PlayDailyRace => "DAILY RACE",
        FeatureId.PlayOnline => "ONLINE RACING",
        FeatureId.ClubStore => "CLUB STORE",
        FeatureId.CarShop => "CAR SHOP",
        FeatureId.WheelSpin => "WHEEL SPIN",
        FeatureId.DailyMissions => "DAILY MISSIONS",
        _ => feature.ToString().ToUpperInvariant(),
    };

    static bool WasSeen(int level) => EarlyCareerReceipts.HasReceipt(SeenReceipt(level));

    // The economy tells of a rise after its commit, by when a career that was played forward has noted it as seen.
    static void OnLeveledUp(int fromLevel, int toLevel)
    {
        if (LevelUpScreenView.Instance != null && !SaveCoordinator.IsSandboxed && !WasSeen(toLevel))
            Show(LevelUpRequest.FromEconomy(fromLevel, toLevel));
    }
}
