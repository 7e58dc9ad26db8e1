using Vantor.Audio;
using Vantor.Race;

namespace Vantor.UI.Hud;

/// <summary>Gives the moments of a drift battle a sound, and a pulse in the hand.</summary>
public sealed class DriftBattleFeedback : Component
{
    const int GradeGood = 2;

    /// <summary>A car that rubs along a wall pays twice a second, but only its touch is an alarm.</summary>
    const float WallRestSeconds = 1f;

    /// <summary>The points by which a side must lead before it counts, and the seconds between two cues for it.</summary>
    [Authored] float leadDeadband = 30f, leadTickInterval = 1f;

    /// <summary>1 the player, -1 the rival, 0 nobody yet.</summary>
    int leader;
    float nextLeadTickAt, wallPaidAt;
    DriftBattleHud hud;

    protected override void OnCreate() => hud = Node.Get<DriftBattleHud>()!;

    protected override void OnEnable()
    {
        (leader, nextLeadTickAt, wallPaidAt) = (0, 0f, float.NegativeInfinity);
        hud.TugBar.PointsChanged += OnPointsChanged;
        hud.ZoneGraded += OnZoneGraded;
        hud.WallPenaltyShown += OnWallPenalty;
        DriftBattlePrototypeController.StretchSettled += OnStretchSettled;
        DriftBattlePrototypeController.StretchRetried += OnStretchRetried;
        DriftBattlePrototypeController.MatchSettled += OnMatchSettled;
    }

    protected override void OnDisable()
    {
        hud.TugBar.PointsChanged -= OnPointsChanged;
        hud.ZoneGraded -= OnZoneGraded;
        hud.WallPenaltyShown -= OnWallPenalty;
        DriftBattlePrototypeController.StretchSettled -= OnStretchSettled;
        DriftBattlePrototypeController.StretchRetried -= OnStretchRetried;
        DriftBattlePrototypeController.MatchSettled -= OnMatchSettled;
    }

    void OnPointsChanged(int you, int rival)
    {
        if (you == 0 && rival == 0)
        {
            leader = 0;
            return;
        }
        if (DriftBattlePrototypeController.Instance is { StretchDecided: true }) return;
        int ahead = you - rival >= leadDeadband ? 1 : rival - you >= leadDeadband ? -1 : leader;
        if (ahead == leader) return;
        bool changedHands = leader != 0;
        leader = ahead;
        float now = Time.UnscaledNow;
        if (!changedHands || (now < nextLeadTickAt && nextLeadTickAt <= now + leadTickInterval)) return;
        nextLeadTickAt = now + leadTickInterval;
        UIAudio.Play(UICue.RaceTick);
    }

    static void OnZoneGraded(int grade)
    {
        if (grade < GradeGood) return;
        UIAudio.Play(UICue.RaceGood);
        Haptics.Light();
    }

    void OnWallPenalty(bool yours)
    {
        if (Time.Now - wallPaidAt > WallRestSeconds) UIAudio.Play(UICue.RaceAlert);
        wallPaidAt = Time.Now;
        if (yours) HudHaptics.WallHit();
    }

    static void OnStretchSettled(DriftBattleStretchRow row)
    {
        if (DriftBattlePrototypeController.Instance is { MatchOver: true }) return;
        UIAudio.Play(row.PlayerWon ? UICue.VerdictWin : UICue.VerdictLoss);
        Haptics.Medium();
    }

    void OnStretchRetried(int stretch) => leader = 0;

    static void OnMatchSettled(bool won)
    {
        if (won && DriftBattlePrototypeController.Instance is { CareerLesson: true }) UIAudio.Play(UICue.VerdictWin);
        Haptics.Heavy();
    }
}
