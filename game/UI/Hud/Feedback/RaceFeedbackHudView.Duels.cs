using Vantor.Audio;
using Vantor.Multiplayer;
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Hud;

// Races against others: laps, the rival's gap, the ranked time and the battle's knockout.
public sealed partial class RaceFeedbackHudView
{
    const float ArmAfterSeconds = 4f, BattleShowLosingMetres = 50f, BattleShowWinningMetres = 10f, BattleGaugeHysteresisMetres = 4f;

    /// <summary>Off the grid, with hardly any speed, a car's length counts as seconds, and neighbours are ahead by a hand.</summary>
    const float SettingOffSeconds = 2.5f;
    const float LosingWashFrom = 0.65f, ProjectFromProgress = 0.02f;

    /// <summary>A rival who is so near behind on the last metres can still win. The player has a few seconds to answer.</summary>
    const float ThreatMetres = 500f, ThreatSeconds = 0.8f, FaintestThreat = 0.2f, StrongestThreat = 0.7f;

    const float PassRestSeconds = 2.5f;

    int lastLap, passPlace;
    float passFeltAt;
    bool threatHeard;

    static bool IsSettingOff(FinishLineTrigger run) => run.RunElapsed < SettingOffSeconds;

    static bool Armed(FinishLineTrigger run) => FinishLineTrigger.IsRunUnderWay && run.RunElapsed >= ArmAfterSeconds;

    void TickHeadToHead(FinishLineTrigger run)
    {
        if (MultiplayerRaceController.HasActiveRace)
        {
            TickOnlineRace(MultiplayerRaceController.Instance, run);
            return;
        }
        if (RaceSession.Instance is not { } session) return;
        bool hasRival = session.TryGetRivalGap(
            out float metres, out float seconds, out float closing, out bool ahead, out string name, out Node? car);
        ShowStanding(session, run, metres);
        UpdateLapCounter(run);
        TickRankedDelta(run);
        if (hasRival)
        {
            pursuit.SetGap(name.OrIfEmpty("RIVAL"), metres, seconds, closing, ahead, car);
            pursuit.GivesWay |= IsSettingOff(run);
            bool threatens = standing.Leads && seconds < ThreatSeconds && run.RemainingDistance < ThreatMetres;
            standing.SetGap(seconds, hidden: GapIsHidden(run), threatens);
            if (threatens && FinishLineTrigger.IsRunUnderWay) ShowThreat(1f - seconds / ThreatSeconds);
        }
        if (IsBattle) TickBattleKnockout(session, run);
    }

    // The name over the rival's car tells it too; where that is about to come, the gap need not flash up before it.
    bool GapIsHidden(FinishLineTrigger run) => IsSettingOff(run) || pursuit.Floating || (pursuit.IsDue && !standing.ShowsGap);

    void ShowThreat(float nearness)
    {
        wash = (FeedbackTone.Danger, Maths.Lerp(FaintestThreat, StrongestThreat, nearness));
        // Whoever has just been passed is always near behind: the lead is heard first.
        if (threatHeard || Time.Now - passFeltAt < PassRestSeconds) return;
        threatHeard = true;
        UIAudio.Play(UICue.RaceAlert);
    }

    void TickOnlineRace(MultiplayerRaceController? race, FinishLineTrigger run)
    {
        float metres = 0f, seconds = 0f, closing = 0f;
        (bool ahead, string? name, Node? car) = (false, null, null);
        bool rivalFinished = OnlineRaceRecord.OpponentResult == MultiplayerRaceResult.Finished;
        pursuit.Node.Active = race != null && race.TryGetRivalGap(out metres, out seconds, out closing, out ahead, out name, out car);
        standing.Node.Active = pursuit.Node.Active;
        if (pursuit.Node.Active)
        {
            pursuit.SetGap(name.OrIfEmpty("RIVAL"), metres, seconds, closing, ahead, car);
            ShowPlace(ahead ? 2 : 1, fieldSize: 2, run, metres);
            // A gap to the line would melt away, though the race is lost by more.
            pursuit.GivesWay |= rivalFinished;
            standing.SetGap(seconds, hidden: rivalFinished || GapIsHidden(run));
        }
        // News would shine above a question, and waits for the answer.
        bool listens = OnlineRaceRecord.LocalResult == MultiplayerRaceResult.Racing && !OnlineRaceRecord.LocalCrossed
            && PopupService.Instance is not { IsOpen: true };
        // To whoever is nearly there the clock means nothing, and its words would hide the finish's board.
        TickOnlineHeadToHead(
            listens, OnlineRaceRecord.ConnectionLost, OnlineRaceRecord.OpponentResult == MultiplayerRaceResult.Left,
            rivalFinished && run.RemainingDistance > FinalMetres,
            FinishLineTrigger.IsRunUnderWay && race != null ? race.FinishTimeRemaining : -1f);
    }

    void ShowStanding(RaceSession session, FinishLineTrigger run, float rivalMetres)
    {
        standing.Node.Active = session.TryGetPlayerPosition(out int place, out int fieldSize) && fieldSize > 1;
        if (standing.Node.Active) ShowPlace(place, fieldSize, run, rivalMetres);
    }

    void ShowPlace(int place, int fieldSize, FinishLineTrigger run, float rivalMetres)
    {
        int won = standing.SetPlace(place, fieldSize, IsSettingOff(run), rivalMetres);
        if (won != 0 && Armed(run)) FeelPass(won > 0, place);
    }

    // It is there from the grid on, and at the finish it stays and fades with the rest.
    void ShowGhostGap(FinishLineTrigger run)
    {
        if (run.State == FinishLineTrigger.RunState.Finished || GhostCar.Instance is not { } ghost) return;
        standing.Node.Active = ghost.CanStageFinish;
        standing.SetGhostGap(ghost.TryGetGap(out float seconds) ? seconds : 0f);
    }

    // Two who fight for a place would set it off again and again. A better place than that is felt at once.
    void FeelPass(bool gained, int place)
    {
        if (Time.Now - passFeltAt < PassRestSeconds && !(gained && place < passPlace)) return;
        (passFeltAt, passPlace) = (Time.Now, place);
        vignette.Flash(gained ? FeedbackTone.Good : FeedbackTone.Danger, PassFlashSeconds);
        UIAudio.Play(gained ? UICue.RaceGood : UICue.RaceAlert);
    }

    void UpdateLapCounter(FinishLineTrigger run)
    {
        if (run.TotalLaps < 2) return;
        int lap = Math.Min(run.CompletedLaps + 1, run.TotalLaps);
        HudText.Begin();
        HudText.Append("LAP ");
        HudText.AppendInt(lap);
        HudText.Append('/');
        HudText.AppendInt(run.TotalLaps);
        HudText.Apply(lapLabel);
        if (lap != lastLap && lap == run.TotalLaps) Announce("LAST LAP", null, FeedbackTone.Info, 1.3f);
        lastLap = lap;
    }

    void TickRankedDelta(FinishLineTrigger run)
    {
        if (RankedContext.Active is not { opponent_finish_time_ms: > 0 } match) return;
        if (FinishLineTrigger.IsRunUnderWay) deltaReadout.SetSeconds(RankedDelta(run, match.opponent_finish_time_ms / 1000f), match.opponent_name);
        else if (run.State == FinishLineTrigger.RunState.Idle) deltaReadout.ShowNoReference(match.opponent_name);
    }

    // At the pace so far a run seems minutes too long until the car is up to speed, so a ghost on the road is compared place by place.
    static float RankedDelta(FinishLineTrigger run, float reference)
    {
        if (GhostCar.Instance is { } ghost && ghost.TryGetGap(out float seconds)) return seconds;
        return run.Progress01 > ProjectFromProgress ? run.RunElapsed / run.Progress01 - reference : 0f;
    }

    void TickBattleKnockout(RaceSession session, FinishLineTrigger run)
    {
        if (!session.TryGetBattleKnockoutMargin(out float lead, out float limit))
        {
            banner.EndCountdown();
            return;
        }
        bool losing = lead < 0f;
        bool counting = session.TryGetBattleLossCountdown(out float remaining, out float total, out BattleLossHold hold)
            && FinishLineTrigger.IsRunUnderWay;
        float metres = MathF.Abs(lead), share = MathF.Min(1f, metres / limit);
        ShowGauge(counting || GapIsWorthShowing(metres, losing ? BattleShowLosingMetres : BattleShowWinningMetres), metres, limit, losing);
        if (losing && Armed(run) && share > LosingWashFrom) wash = (DangerOrWorse(share), Maths.InverseLerp(LosingWashFrom, 1f, share));
        TickKnockoutCountdown(counting, remaining, total, hold);
    }

    bool GapIsWorthShowing(float metres, float from) => metres >= (gapGauge.Node.Active ? from - BattleGaugeHysteresisMetres : from);

    void ShowGauge(bool shown, float metres, float limit, bool losing)
    {
        ScreenBehaviour.SetShown(gapGauge, shown);
        if (shown) gapGauge.SetOneSided(metres, limit, losing, Time.Frame);
        else gapGauge.ResetState();
    }

    void TickKnockoutCountdown(bool counting, float remaining, float total, BattleLossHold hold)
    {
        if (!counting)
        {
            banner.EndCountdown();
            return;
        }
        bool held = hold != BattleLossHold.None;
        string detail = hold switch
        {
            BattleLossHold.Gaining => "CLOSING · CLOCK HELD",
            BattleLossHold.Nitro => "NITRO · CLOCK HELD",
            _ => "CLOSE THE GAP",
        };
        banner.ShowCountdown(WholeSeconds(remaining), detail, held ? FeedbackTone.Caution : FeedbackTone.Critical, tick: !held);
        wash = held ? (FeedbackTone.Danger, 0.5f) : (FeedbackTone.Critical, Maths.Lerp(1f, 0.6f, remaining / MathF.Max(0.01f, total)));
    }

    static string WholeSeconds(float seconds) => HudText.SmallInt(Math.Max(1, Maths.CeilToInt(seconds)));
}
