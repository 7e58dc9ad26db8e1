/*
 * Drives the results reveal from start to rest and fires its sounds and haptics. BeginReveal
 * resets the state and locks the rows, TickReveal poses the screen and plays the beats reached
 * since the last tick, and ShowFinished puts everything at its end and starts the idle loops.
 * CompleteReveal is the short cut to that end. The flags for pay, light and ring keep a beat from
 * coming twice when a skip and the clock meet.
 */
using Vantor.Audio;
using Vantor.CityMap;
using Vantor.Story;
using static Vantor.UI.Race.RevealTimes;

namespace Vantor.UI.Race;

// The reveal's clock and its beats. What is seen at each moment is in the pose.
public sealed partial class PostRaceScreenView
{
    float revealClock, lastRevealT, nextTickAt, ringEnd, chipAt;
    int ticksPlayed;
    bool payLanded, lightStruck, dockLive, ringStarted, waited;

    public bool Revealing { get; private set; }

    // The star, its gate and the bonus wait for the ring, whose length is known only once it has started.
    float AfterRing => !winnings.LevelShown ? XpAt : ringStarted ? ringEnd : float.PositiveInfinity;
    /// <summary>
    /// Infinite while a level is shown and its ring has not started, so the star stays unseen and
    /// RevealEnd cannot be reached. With no level it is 1.85 + 0.1 = 1.95.
    /// </summary>
    float StarStart => AfterRing + StarDelay;
    float GateStart => StarStart + StarSeconds;
    float AdStart => AfterRing + (winnings.StarShown ? AdDelay : AdDelayNoStar);

    public void CompleteReveal()
    {
        if (!Revealing) return;
        // A skip before the count's end still lets the coins land, once. The ring is then started
        // so that ShowFinished has a sweep to complete.
        LandPay();
        if (winnings.LevelShown && !ringStarted) StartRing();
        ShowFinished();
    }

    void BeginReveal(bool afterWait = false)
    {
        (Revealing, waited) = (true, afterWait);
        revealClock = 0f;
        lastRevealT = -1f;
        ticksPlayed = 0;
        nextTickAt = CountAt;
        (payLanded, lightStruck, ringStarted) = (false, false, false);
        silverCount.Forget();
        StopLoops();
        SetRowsLive(false);
        skipCatcher.Node.Active = true;
        // Puts the widgets at their starting places now, without waiting for the first tick.
        Pose(0f);
    }

    void TickReveal(float t)
    {
        // True on the one tick that passes the moment, however long the frame. It relies on
        // lastRevealT being updated after the beats.
        bool Crosses(float at) => lastRevealT < at && at <= t;

        Pose(t);
        if (Crosses(VerdictAt)) PlayVerdict();
        // A long frame plays one tick, and the next is timed from now, so missed ones do not come
        // in a burst.
        if (winnings.CoinShown && t is >= CountAt and < CountEnd && t >= nextTickAt && ticksPlayed < MaxCountTicks)
        {
            UIAudio.Play(UICue.CountTick);
            (ticksPlayed, nextTickAt) = (ticksPlayed + 1, t + CountTickEvery);
        }
        if (t >= CountEnd) LandPay();
        if (winnings.StarShown && Crosses(StarStart))
        {
            MapBeatCues.StarLand();
            Haptics.Medium();
        }
        if (t >= DockLiveAt && !dockLive) SetRowsLive(true);
        lastRevealT = t;
        if (t >= RevealEnd()) ShowFinished();
    }

    /// <summary>
    /// The first three ends may simply replace each other because they grow: 0.95, 1.25 and 2.0.
    /// From the level on the times depend on the ring, so the latest is taken.
    /// </summary>
    float RevealEnd()
    {
        float end = DeltaAt + DeltaSlideSeconds;
        if (result.Hero == HeroKind.Count) end = HeroCountAt + HeroCountSeconds;
        if (winnings.CoinShown) end = CountEnd + PunchSeconds;
        if (winnings.LevelShown) end = MathF.Max(end, AfterRing);
        if (winnings.LeveledUp && ringStarted) end = MathF.Max(end, chipAt + XpPopSeconds);
        if (winnings.StarShown) end = MathF.Max(end, GateStart + (gateChip.Node.Active ? GatePopSeconds : 0f));
        return winnings.AdShown ? MathF.Max(end, AdStart + AdSeconds + AdShineSeconds) : end;
    }

    void ShowFinished()
    {
        (Revealing, lightStruck) = (false, true);
        stage.Spotlight?.Complete();
        if (winnings.LevelShown && ringStarted) levelRing.Complete();
        else if (winnings.LevelShown)
        {
            // Without a started ring the final amount is set outright. The flag and finite times
            // must be in place before the settled pose, which would otherwise start a sweep.
            levelRing.SetInstant(winnings.XpTo);
            (ringStarted, ringEnd, chipAt) = (true, XpAt, XpAt);
        }
        Pose(Settled);
        // Rows stay locked while coins are still flying to the wallet; LeaveBanked frees them.
        SetRowsLive(!bankingRewards);
        StartLoops();
        ReadyRoadsPicture();
        skipCatcher.Node.Active = false;
    }

    /// <summary>The daily missions, which follow, open on it.</summary>
    static void ReadyRoadsPicture()
    {
        if (SelectionState.SelectedTrack is { } track) track.FindKeyArt(StoryRaceContext.ConditionsFor(track), static _ => { });
    }

    void SetRowsLive(bool live) =>
        dockLive = actionsRow.Interactable = linksRow.Interactable = publishRow.Interactable = rewardsRow.Interactable = live;

    void StartRing()
    {
        // The times are counted from XpAt and not from the moment of the call, so they lie on the
        // reveal's clock even after a skip.
        levelRing.Play(winnings.XpFrom, winnings.XpTo, RingSweepSeconds, unlocks: 0);
        (ringStarted, ringEnd, chipAt) = (true, XpAt + levelRing.Duration, XpAt + levelRing.FullAt + LevelFlipDelay);
    }

    void PlayVerdict()
    {
        if (result.IsUndecided) return;
        bool best = result.Verdict is "NEW BEST" or "NEW PB" || result.Delta == "NEW BEST";
        UIAudio.Play(result.IsLoss ? UICue.VerdictLoss : best ? UICue.VerdictBest : UICue.VerdictWin);
        if (!result.IsLoss) Haptics.Light();
    }

    /// <summary>
    /// Called on each tick after the count's end and again by a skip; payLanded lets the sound
    /// through once.
    /// </summary>
    void LandPay()
    {
        if (winnings.CoinShown && !payLanded) PlayCoinLand();
        payLanded = true;
    }

    static void PlayCoinLand()
    {
        UIAudio.Play(UICue.CoinLand);
        Haptics.Light();
    }

    static void OnRingFilled() => Haptics.Medium();

    static void OnLevelReached(int level)
    {
        UIAudio.Play(UICue.LevelUp);
        Haptics.Heavy();
    }
}
