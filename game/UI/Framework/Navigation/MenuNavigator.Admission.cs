/*
 * Decides whether a move to a screen may be made. Request asks AdmissionBlockReason before it
 * queues or changes anything; the first check that fails gives the reason, and null admits the
 * move. A player's queued move goes through Request again when its turn comes, so it is judged by
 * the state of that moment. The game's own moves skip the checks that ask for byPlayer.
 */
using Vantor.App;

namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    public bool IsMapGarageVisit => CurrentScreen == Garage && PendingBackDestination() == VuviriCityMap;

    /// <summary>Whether the garage's landmark on the map lets the player in.</summary>
    public bool CanEnterGarageLocation
    {
        get
        {
            if (CurrentScreen != VuviriCityMap || IsBusy || CarInventory.ActiveCar == null) return false;
            return !EarlyCareerReceipts.GarageRevealPending && EarlyCareerReceipts.GarageLandmarkKnown && StoryOpensGarage;
        }
    }

    /// <summary>In the opening the garage is shut while there is nothing to be done in it.</summary>
    public static bool StoryOpensGarage
    {
        get
        {
            bool tourIsDue = EarlyCareerReceipts.PaintTourPending && EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.Level2UnlockSeen);
            return EarlyCareerReceipts.MaintenanceLocationPending || tourIsDue || StoryStates.MainMenuOpen;
        }
    }

    /// <summary>
    /// Null means that no feature gates the screen. The car shop depends on the story: it is
    /// StarterMarketplace while a starter car is awaited and CarShop afterwards.
    /// </summary>
    public static FeatureId? GatedFeature(Type target)
    {
        if (IsAny(target, CarShop, CarVisit)) return StoryStates.AwaitsStarterCar ? FeatureId.StarterMarketplace : FeatureId.CarShop;
        if (IsAny(target, MainMenu, Replay, RunAnalysis)) return FeatureId.MainMenu;
        if (IsAny(target, RetailStore, RimCatalog)) return FeatureId.CarShop;
        if (IsAny(target, Online, Ranked, OnlineLobby)) return FeatureId.PlayOnline;
        if (IsAny(target, RecordsModeSelection, RecordRaceSetup, TrackSelection, Competition, CustomMode, OpponentSelect))
            return FeatureId.PlayCustom;
        if (target == Play) return FeatureId.PlayMap;
        if (target == ClubStore) return FeatureId.ClubStore;
        if (target == Storage) return FeatureId.Storage;
        if (target == DailyRace) return FeatureId.PlayDailyRace;
        if (target == WheelSpin) return FeatureId.WheelSpin;
        return target == DailyMissionsScreen ? FeatureId.DailyMissions : null;
    }

    /// <summary>Why a move would be refused.</summary>
    public string? AdmissionBlockReason(Type target, NavSource source, bool guidedGarageEntry = false)
    {
        if (!splashContinued && target != Splash) return "splash Continue required";
        // A guided entry counts only for the garage, and only while its landmark lets the player
        // in. It then passes the handoff and prologue step checks.
        bool byPlayer = source == NavSource.User, guided = target == Garage && guidedGarageEntry && CanEnterGarageLocation;
        if (byPlayer && !guided && EarlyCareerReceipts.GarageHandoffRequired) return "required Garage preparation or Paint tour";

        FeatureId? feature = GatedFeature(target);
        if (feature != null && FeatureAccess.Resolve(feature.Value) is { CanOpen: false } decision)
            return $"feature locked ({feature}: {decision.Reason})";
        if (!StoryStates.PrologueComplete)
        {
            // A screen with a gated feature has already passed FeatureAccess above. One without,
            // such as TuneUp, is refused during the prologue unless it is listed here.
            if (feature == null && !IsAny(target, Splash, Garage, VuviriCityMap, PreRace, RacingHud, PostRace, CarShop)) return "prologue";
            if (byPlayer && !guided && IsAheadOfPrologue(target)) return "prologue step";
        }
        return byPlayer && Phase == NavPhase.Booting ? "boot" : null;
    }

    /// <summary>
    /// Type does not implement IEquatable, so the overload with a comparer is used; null picks the
    /// default equality.
    /// </summary>
    static bool IsAny(Type? screen, params ReadOnlySpan<Type> screens) => screens.Contains(screen, null);

    /// <summary>
    /// True for a player's move to a prologue screen whose step is not due. Going back to the map
    /// from a garage visit is exempt.
    /// </summary>
    bool IsAheadOfPrologue(Type target) =>
        (target == VuviriCityMap && !StoryStates.AwaitsMapLaunch && !IsMapGarageVisit)
        || (target == CarShop && !StoryStates.AwaitsStarterCar)
        || (target == Garage && !StoryStates.AwaitsGarageWork);
}
