/*
 * Turns what OnlineRaceRecord holds about both players into a verdict, a time, a gap and a choice
 * of buttons. ReadOnline settles the verdict first, because the buttons and the player's light
 * depend on it. While the race is undecided, Verdict holds the waiting label, and IsUndecided
 * tests for just that text.
 */
using Vantor.Multiplayer;

namespace Vantor.UI.Race;

// A race between two players. It is read again whenever the other device has news.
public sealed partial class PostRaceResult
{
    void ReadOnline()
    {
        (MultiplayerRaceResult local, MultiplayerRaceResult rival) = (OnlineRaceRecord.LocalResult, OnlineRaceRecord.OpponentResult);
        OnlineRaceVerdict verdict = OnlineRaceRecord.Verdict;
        bool lost = OnlineRaceRecord.ConnectionLost;
        (Verdict, Tone) = verdict switch
        {
            OnlineRaceVerdict.Victory => ("VICTORY", VerdictTone.Win),
            OnlineRaceVerdict.Defeat => ("DEFEAT", VerdictTone.Loss),
            OnlineRaceVerdict.DeadHeat => ("DEAD HEAT", VerdictTone.Neutral),
            OnlineRaceVerdict.NoContest => (lost ? "CONNECTION LOST" : "NO CONTEST", VerdictTone.Neutral),
            _ => (WaitingLabel, VerdictTone.Neutral),
        };

        // The host's word on the time counts: it is what the verdict and the gap come from.
        if (local == MultiplayerRaceResult.Finished) HeroNumber = (float)OnlineRaceRecord.LocalTime;
        // A gap needs two finishers: 58.40 against 58.95 gives -0.55, which is good. Otherwise the
        // rival's fate is told before the player's own, so if neither finished, the rival is
        // named.
        if (local == MultiplayerRaceResult.Finished && rival == MultiplayerRaceResult.Finished)
            SetGap((float)(OnlineRaceRecord.LocalTime - OnlineRaceRecord.OpponentTime));
        else if (rival == MultiplayerRaceResult.Left) Delta = "RIVAL LEFT";
        else if (rival == MultiplayerRaceResult.DidNotFinish) Delta = "RIVAL DID NOT FINISH";
        else if (local == MultiplayerRaceResult.DidNotFinish) Delta = "TIME RAN OUT";

        // Once the connection is lost, only leaving is offered. A rematch that is still awaited
        // keeps its button, but locked.
        if (MultiplayerRaceController.Instance is { CanRematch: true } race && !lost)
        {
            Primary = ResultAction.Rematch;
            (PrimaryLabel, PrimaryInteractable) = race.AwaitsRematch ? (WaitingLabel, false) : ("PLAY AGAIN", true);
            Secondary = ResultAction.Leave;
            SecondaryLabel = LeaveLabel;
        }
        else if (verdict != OnlineRaceVerdict.Pending || lost) (Primary, PrimaryLabel) = (ResultAction.Leave, LeaveLabel);
        else
        {
            (Primary, PrimaryLabel, PrimaryInteractable) = (ResultAction.Rematch, WaitingLabel, false);
            (Secondary, SecondaryLabel) = (ResultAction.Leave, LeaveLabel);
        }
        AddPlayer(lit: Tone != VerdictTone.Loss);
    }
}
