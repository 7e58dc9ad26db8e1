/*
 * Keeps the state of one versus match in static members, so there is one match at a time. Begin
 * starts it, ReportRunFinished ends the first run, StartPlayer2Run starts the second, and another
 * ReportRunFinished completes it. Calls that don't suit the current phase change nothing. Clear
 * ends the match, and also runs when GameLoop raises Resetting.
 */
namespace Vantor.Data;

public enum VersusPhase { None, Player1Racing, HandOver, Player2Racing, Complete }

/// <summary>A match of two players on one device: the first drives, hands it over, and the second chases that ghost.</summary>
public static class VersusContext
{
    static VersusContext() => GameLoop.Resetting += Clear;

    public static VersusPhase Phase { get; private set; }
    public static CarDefinition? Player1Car { get; private set; }
    public static CarDefinition? Player2Car { get; private set; }
    public static TrackDefinition? Track { get; private set; }
    public static float Player1Time { get; private set; }
    public static float Player2Time { get; private set; }
    public static VersusGhostRecording? Player1Ghost { get; set; }
    public static bool Reversed { get; private set; }
    public static bool FullLoop { get; private set; }
    public static TrackConditions Conditions { get; private set; }

    /// <summary>
    /// Stays true in Complete, so the result can still be read until Clear.
    /// </summary>
    public static bool IsActive => Phase != VersusPhase.None;

    public static void Begin(
        CarDefinition? player1Car, CarDefinition? player2Car, TrackDefinition? track,
        TrackConditions conditions, bool reversed, bool fullLoop)
    {
        (Player1Car, Player2Car, Track) = (player1Car, player2Car, track);
        (Conditions, Reversed, FullLoop) = (conditions, reversed, fullLoop);
        Player1Time = Player2Time = 0;
        Player1Ghost = null;
        Phase = VersusPhase.Player1Racing;
    }

    public static void StartPlayer2Run()
    {
        if (Phase == VersusPhase.HandOver) Phase = VersusPhase.Player2Racing;
    }

    /// <summary>
    /// The phase decides whose time this is. With 62.5 in Player1Racing, Player1Time becomes 62.5
    /// and HandOver follows; a repeated report is then ignored.
    /// </summary>
    public static void ReportRunFinished(float seconds)
    {
        if (Phase == VersusPhase.Player1Racing) (Player1Time, Phase) = (seconds, VersusPhase.HandOver);
        else if (Phase == VersusPhase.Player2Racing) (Player2Time, Phase) = (seconds, VersusPhase.Complete);
    }

    public static void Clear()
    {
        // Reversed must be reset too, because SelectionState.RaceReversed may read it with no
        // match active. Begin leaves the phase at Player1Racing, so None has to come after it.
        Begin(null, null, null, default, reversed: false, fullLoop: false);
        Phase = VersusPhase.None;
    }
}
