using Vantor.Story;

namespace Vantor.Race;

/// <summary>Why the count towards a lost battle stands still.</summary>
public enum BattleLossHold { None, Gaining, Nitro }

// A battle on a loop ends early once one car is clear. A player who is left behind has some seconds to come back.
public sealed partial class RaceSession
{
    public const float BattleLossGraceSeconds = 5f;

    const float BattleLossGainingRate = 0.3f, BattleGapRateSmoothing = 0.4f;

    // The remaining time and the previous deficit are -1 while there is none.
    float battleLossRemaining = -1f, battlePreviousDeficit = -1f, battleGapRate;
    BattleLossHold battleLossHold;

    bool KnockoutApplies => activeStoryConfig?.Mode == StoryRaceMode.Battle && raceRoad is { ClosedLoop: true } && standings.Count >= 2;
    float KnockoutGap => MathF.Max(1f, activeStoryConfig!.BattleWinGap);

    /// <summary>The metres are positive while the player leads.</summary>
    public bool TryGetBattleKnockoutMargin(out float signedMetres, out float knockoutGap)
    {
        (signedMetres, knockoutGap) = (0f, 0f);
        if (PlayerCar == null || !KnockoutApplies || !standings.Contains(playerEntrant)) return false;
        Entrant other = standings[standings[0].IsPlayer ? 1 : 0];
        (signedMetres, knockoutGap) = (playerEntrant.Progress - other.Progress, KnockoutGap);
        return true;
    }

    public bool TryGetBattleLossCountdown(out float remaining, out float total, out BattleLossHold hold)
    {
        (remaining, total, hold) = (battleLossRemaining, BattleLossGraceSeconds, battleLossHold);
        return remaining >= 0f && forcedWinner == null;
    }

    void ResetBattleLossGrace()
    {
        battleLossRemaining = -1f;
        battleLossHold = BattleLossHold.None;
        battleGapRate = 0f;
        battlePreviousDeficit = -1f;
    }

    bool TryConcludeKnockout()
    {
        if (!KnockoutApplies) return false;
        (Entrant leader, Entrant second) = (standings[0], standings[1]);
        float gap = leader.Progress - second.Progress;
        bool graceOver = TickBattleLossGrace(second.IsPlayer ? gap : 0f, KnockoutGap, Time.Step);
        if (second.IsPlayer ? !graceOver : gap < KnockoutGap) return false;
        RaceEndCause cause = leader.IsPlayer ? RaceEndCause.BattleKnockoutWin : RaceEndCause.BattleKnockoutLoss;
        ConcludeHeadToHead(leader, cause, $"{Maths.RoundToInt(KnockoutGap)} m CLEAR");
        return true;
    }

    /// <returns>True once the battle is lost.</returns>
    internal bool TickBattleLossGrace(float deficit, float knockout, float dt)
    {
        if (dt > 0f && battlePreviousDeficit >= 0f)
            battleGapRate = Smooth.Towards(battleGapRate, (deficit - battlePreviousDeficit) / dt, 1f / BattleGapRateSmoothing, dt);
        battlePreviousDeficit = deficit;
        if (deficit < knockout)
        {
            (battleLossRemaining, battleLossHold) = (-1f, BattleLossHold.None);
            return false;
        }
        if (battleLossRemaining < 0f) battleLossRemaining = BattleLossGraceSeconds;
        battleLossHold = PlayerCar is { Nitro.IsActive: true } ? BattleLossHold.Nitro
            : battleGapRate <= -BattleLossGainingRate ? BattleLossHold.Gaining
            : BattleLossHold.None;
        if (battleLossHold == BattleLossHold.None) battleLossRemaining = MathF.Max(0f, battleLossRemaining - dt);
        return battleLossRemaining <= 0f;
    }
}
