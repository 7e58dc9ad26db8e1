namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    const float RunLeaveHoldSeconds = 0.1f, QuickWipeScale = 0.65f;

    static readonly TransitionStyle SplashFadeStyle = new(TransitionKind.SplashFade), RaceLoadStyle = new(TransitionKind.RaceLoad);
    static readonly TransitionStyle RunLeaveStyle =
        new(TransitionKind.ActionWipe, Direction: WipeDirection.Forward, MinimumHoldSeconds: RunLeaveHoldSeconds);
    static readonly TransitionStyle StoryMoveStyle =
        new(TransitionKind.ActionWipe, Direction: WipeDirection.Forward, DurationScale: QuickWipeScale);
    static readonly TransitionStyle RewardWheelExitStyle = new(TransitionKind.ActionWipe, Direction: WipeDirection.Reverse);
    static readonly TransitionStyle GarageEntryStyle = new(TransitionKind.RouteWipe, WipeCue.GarageEnter, WipeDirection.Forward);
    static readonly TransitionStyle OwnForwardStyle = new(TransitionKind.RouteWipe, Direction: WipeDirection.Forward);
    static readonly TransitionStyle OwnReturnStyle = new(TransitionKind.RouteWipe, Direction: WipeDirection.Reverse);
    static readonly TransitionStyle CoveredFullStyle = new(TransitionKind.RouteWipe, WipeCue.ByDirection);
    static readonly TransitionStyle CoveredQuickStyle = new(TransitionKind.RouteWipe, WipeCue.ByDirection, DurationScale: QuickWipeScale);

    public enum TransitionKind { None, SplashFade, RaceLoad, RouteWipe, ActionWipe }

    public enum WipeCue { None, ByDirection, GarageEnter }

    public enum WipeDirection { ByReturn, Forward, Reverse }

    public enum CoverTier { None, Full, Quick }

    enum WipeMatch { Either, Return }

    /// <summary>Pairs of screens that a wipe parts, whichever way the player goes.</summary>
    internal static List<(Type A, Type B, CoverTier Tier)> CoveredMoves => field ??=
    [
        (VuviriCityMap, Garage, CoverTier.Full),
        (Play, VuviriCityMap, CoverTier.Full),
        (Garage, Play, CoverTier.Full),
        (Garage, Online, CoverTier.Full),
        (Garage, TrackSelection, CoverTier.Full),
        (VuviriCityMap, MainMenu, CoverTier.Full),
        (Garage, CarShop, CoverTier.Full),
        (ClubStore, RetailStore, CoverTier.Full),
        (ClubStore, CarShop, CoverTier.Full),
        (PostRace, MainMenu, CoverTier.Full),
        (CustomMode, TrackSelection, CoverTier.Quick),
        (CustomMode, Competition, CoverTier.Quick),
        (Online, TrackSelection, CoverTier.Quick),
        (RecordRaceSetup, Competition, CoverTier.Quick),
        (RecordRaceSetup, TrackSelection, CoverTier.Quick),
        (PostRace, RunAnalysis, CoverTier.Quick),
    ];

    /// <summary>Moves with a wipe of their own. The first row that fits holds; null stands for any screen.</summary>
    static (Type? From, Type? To, WipeMatch Match, TransitionStyle Style)[] OwnWipeMoves => field ??=
    [
        (MainMenu, Garage, WipeMatch.Either, GarageEntryStyle),
        (Garage, MainMenu, WipeMatch.Return, OwnReturnStyle),
        (Garage, RetailStore, WipeMatch.Either, OwnForwardStyle),
        (RetailStore, Garage, WipeMatch.Return, OwnReturnStyle),
        (CarShop, CarVisit, WipeMatch.Either, OwnForwardStyle),
        (CarVisit, CarShop, WipeMatch.Return, OwnReturnStyle),
        (null, WheelSpin, WipeMatch.Either, OwnForwardStyle),
        (WheelSpin, null, WipeMatch.Return, OwnReturnStyle),
        (null, ClubStore, WipeMatch.Either, CoveredFullStyle),
        (ClubStore, null, WipeMatch.Return, CoveredFullStyle),
    ];

    public static CoverTier CoverTierFor(Type from, Type to) =>
        CoveredMoves.Find(row => (row.A == from && row.B == to) || (row.A == to && row.B == from)).Tier;

    /// <returns>False for a move that crossfades.</returns>
    public static bool TryWipeStyle(Type? from, Type? to, bool returning, out TransitionStyle style)
    {
        style = default;
        if (from == null || to == null || from == to) return false;
        style = Array.Find(OwnWipeMoves, row =>
            (row.From ?? from) == from && (row.To ?? to) == to && (row.Match == WipeMatch.Either || returning)).Style;
        if (style.Kind != TransitionKind.None) return true;
        CoverTier tier = CoverTierFor(from, to);
        if (tier != CoverTier.None) style = tier == CoverTier.Quick ? CoveredQuickStyle : CoveredFullStyle;
        return tier != CoverTier.None;
    }

    public readonly record struct TransitionStyle(
        TransitionKind Kind, WipeCue Cue = WipeCue.None, WipeDirection Direction = WipeDirection.ByReturn, float DurationScale = 1f,
        float MinimumHoldSeconds = 0f);
}
