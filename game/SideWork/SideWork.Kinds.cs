/*
 * Sorts the kinds of side work into groups and turns a kind or an offer into titles, map pins and
 * comparable texts. FamilyOf and ModeOf both go through GroupOf, so a kind's group number is its
 * place in FamilyKinds or ModeKinds. TwistOf reduces an offer's conditions to one SideTwist, and
 * Template joins that with kind, track and stage. Nothing here changes state.
 */
using static Vantor.Story.SideWorkKind;

namespace Vantor.Story;

// The kinds of work, what they are called, and the groups in which they are drawn.
public static partial class SideWork
{
    /// <summary>
    /// Template indexes this with the number of a SideTwist, so both must keep the same order and
    /// length.
    /// </summary>
    static readonly string[] TwistTags = ["plain", "rev", "rain", "night", "sunset"];

    /// <summary>An hour's hot offer comes from one family.</summary>
    static readonly SideWorkKind[][] FamilyKinds =
        [[Sprint], [Chase], [DriftBattle], [PartsRun, PartsDelivery], [Collect, CarPickup, Delivery]];

    /// <summary>A pass shows one ordinary offer of each mode at most.</summary>
    static readonly SideWorkKind[][] ModeKinds =
        [[Sprint], [Chase], [DriftBattle], [Delivery], [Collect, CarPickup], [PartsRun, PartsDelivery]];

    public static bool KnownKind(SideWorkKind kind) => Enum.IsDefined(kind);

    public static bool IsJob(SideWorkKind kind) => kind is Delivery or Collect or PartsRun or PartsDelivery or CarPickup;

    public static bool CanReverse(SideWorkKind kind) => kind == Sprint;

    public static string Title(SideWorkKind kind, bool hot) => hot ? "HOT " + Title(kind, hot: false) : kind switch
    {
        Sprint => "STREET SPRINT",
        Chase => "STREET CHASE",
        DriftBattle => "STREET DRIFT",
        Delivery => "CUSTOMER DELIVERY",
        Collect => "ROADSIDE PICKUP",
        CarPickup => "CAR PICKUP",
        PartsDelivery => "PARTS DELIVERY",
        _ => "PARTS PICKUP",
    };

    /// <summary>
    /// The key follows the enum member's name, so renaming a member changes it: DriftBattle gives
    /// "ui.sidework.driftbattle".
    /// </summary>
    public static string TitleKey(SideWorkKind kind) => "ui.sidework." + kind.ToString().ToLowerInvariant();

    public static string ModeLabel(SideWorkKind kind) => kind switch
    {
        Sprint => "SPRINT",
        Chase => "CHASE",
        DriftBattle => "DRIFT BATTLE",
        Delivery => "DELIVERY",
        Collect or CarPickup => "FLATBED JOB",
        _ => "KEI TRUCK JOB",
    };

    public static MapEventKind MapKind(SideWorkKind kind) => kind switch
    {
        Chase => MapEventKind.Chase,
        DriftBattle => MapEventKind.Drift,
        Delivery => MapEventKind.Delivery,
        Collect or CarPickup => MapEventKind.Collect,
        PartsRun or PartsDelivery => MapEventKind.PartsRun,
        _ => MapEventKind.Sprint,
    };

    public static int FamilyOf(SideWorkKind kind) => GroupOf(FamilyKinds, kind);

    public static int ModeOf(SideWorkKind kind) => GroupOf(ModeKinds, kind);

    /// <summary>
    /// The first match wins: a reversed offer in rain at night is Reverse, and rain at night
    /// without reverse is Rain.
    /// </summary>
    public static SideTwist TwistOf(SideWorkOffer offer) => offer switch
    {
        { reverse: true } => SideTwist.Reverse,
        { weather: (int)WeatherOverride.Rain } => SideTwist.Rain,
        { time: (int)TimeOfDayOverride.Night } => SideTwist.Night,
        { time: (int)TimeOfDayOverride.Sunset } => SideTwist.Sunset,
        _ => SideTwist.Plain,
    };

    /// <summary>Two offers with the same template are the same work again.</summary>
    public static string Template(SideWorkOffer offer) => Template(offer.Kind, offer.trackId, offer.stageId, TwistOf(offer));

    public static string Template(SideWorkKind kind, string trackId, string stageId, SideTwist twist) =>
        $"{kind}/{trackId}/{stageId}/{TwistTags[(int)twist]}";

    static int GroupOf(SideWorkKind[][] groups, SideWorkKind kind)
    {
        // The loop stops at the last group without testing it, so a kind that stands in no group
        // gets the last index. Delivery in ModeKinds fails groups 0 to 2 and stops at 3.
        int group = 0;
        while (group < groups.Length - 1 && Array.IndexOf(groups[group], kind) < 0) group++;
        return group;
    }
}
