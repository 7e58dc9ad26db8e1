/*
 * Translates the chosen custom mode into what the rest of the custom race reads: flags, a
 * StoryRaceMode, a display name and a picture. The flags and RaceMode are worked out from Mode at
 * each read, so a change of Mode reaches them at once, while names and artwork are looked up for
 * the mode that is passed in.
 */
using Vantor.Story;

namespace Vantor.UI.Race;

/// <summary>
/// LocalVersus is set to 5, which makes EndlessDrive 6 and Chase 7 and leaves 4 without a name. A
/// new member placed before it must not shift these numbers.
/// </summary>
public enum CustomRaceMode { TimeTrial, DriftTrial, Sprint, Battle, LocalVersus = 5, EndlessDrive, Chase }

public static partial class CustomRaceSetup
{
    public const string LocalVersusName = "LOCAL VERSUS";

    /// <summary>The modes that the picker offers.</summary>
    public static readonly CustomRaceMode[] Modes = [CustomRaceMode.TimeTrial, CustomRaceMode.Sprint, CustomRaceMode.LocalVersus];

    public static bool IsVersus => Mode == CustomRaceMode.LocalVersus;
    public static bool RequiresOpponent => Mode is CustomRaceMode.Sprint or CustomRaceMode.Battle;
    public static bool IsEndless => Mode == CustomRaceMode.EndlessDrive;
    public static bool IsChase => Mode == CustomRaceMode.Chase;

    /// <summary>
    /// LocalVersus, EndlessDrive and Chase have no story mode of their own and come out as
    /// TimeTrial. BuildConfig therefore passes IsEndless and IsChase along as well.
    /// </summary>
    public static StoryRaceMode RaceMode => Mode switch
    {
        CustomRaceMode.DriftTrial => StoryRaceMode.DriftTrial,
        CustomRaceMode.Sprint => StoryRaceMode.Sprint,
        CustomRaceMode.Battle => StoryRaceMode.Battle,
        _ => StoryRaceMode.TimeTrial,
    };

    /// <summary>
    /// Sprint and Chase reach the last arm, which shows the enum name in capitals, as in "SPRINT".
    /// </summary>
    public static string ModeName(CustomRaceMode mode) => mode switch
    {
        CustomRaceMode.TimeTrial => ModeName(StoryRaceMode.TimeTrial),
        CustomRaceMode.DriftTrial => ModeName(StoryRaceMode.DriftTrial),
        CustomRaceMode.Battle => ModeName(StoryRaceMode.Battle),
        CustomRaceMode.LocalVersus => LocalVersusName,
        CustomRaceMode.EndlessDrive => "ENDLESS DRIVE",
        _ => $"{mode}".ToUpperInvariant(),
    };

    public static string ModeName(StoryRaceMode mode) => mode switch
    {
        StoryRaceMode.TimeTrial => "TIME TRIAL",
        StoryRaceMode.DriftTrial => "DRIFT TRIAL",
        StoryRaceMode.Battle => "VANTOR BATTLE",
        _ => $"{mode}".ToUpperInvariant(),
    };

    public static Sprite? Artwork(CustomRaceMode mode) => PreviewArtworkCatalog.Get(mode switch
    {
        CustomRaceMode.DriftTrial => PreviewArtworkId.DriftTrial,
        CustomRaceMode.Sprint => PreviewArtworkId.Sprint,
        CustomRaceMode.Battle or CustomRaceMode.Chase => PreviewArtworkId.VantorBattle,
        CustomRaceMode.LocalVersus => PreviewArtworkId.LocalVersus,
        _ => PreviewArtworkId.TimeTrial,
    });
}
