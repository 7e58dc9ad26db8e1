/*
 * Takes the rival's car from its briefing to its stop and then hands over to the player.
 * BeginRivalRun chooses the run to write into, briefs the bot and leaves the placing and the count
 * to the staging, which ends in ReleaseRival. StepRivalRun judges, scores and records until
 * FinishRivalRun lands the car, and StepRivalLanding waits for it to stand before EndRivalLanding
 * goes on. The steps share Phase, the clocks and rivalLive, which must be chosen before the bot is
 * briefed.
 */
using Vantor.AI;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Race;

// The rival's run, which the player watches. The first on a stretch sets its target and is recorded; any later one is only a show.
public sealed partial class DriftBattlePrototypeController
{
    const float RivalTimeoutSeconds = 45f, RivalTimeoutBase = 12f, RivalTimeoutMetresPerSecond = 9f;
    /// <summary>
    /// The harder of the two brakings is used: at 30 m/s, 30 / 3 = 10 beats 7.5, while below 22.5
    /// m/s the 7.5 holds.
    /// </summary>
    const float LandingDeceleration = 7.5f, LongestLandingSeconds = 3f;
    const float RivalStillSpeed = 0.5f, RivalStillSeconds = 0.6f, RivalLandingMaxSeconds = 4.2f;
    const int RivalRetries = 2;

    /// <summary>In metres past the start gate, and in speed.</summary>
    const float RivalHeadStart = 12f, RivalLead = 1.16f;
    const float RoomToBrake = 5f;    // metres

    BotDriver bot;
    BotDriverDefinition botDriver;
    CarDefinition botCar;
    /// <summary>
    /// Points at the stretch's Rival or Rewatch run, so what is scored here lands in the stretch
    /// itself.
    /// </summary>
    DriftBattleRun rivalLive;
    float rivalClock, rivalTimeout, landingClock, rivalStillFor;
    double lastFrame;
    int rivalTries;
    bool demonstrationPlayed;

    /// <summary>
    /// The null check matters before the first run, when a missing run would otherwise equal a
    /// missing stretch.
    /// </summary>
    bool IsRewatch => rivalLive != null && rivalLive == Current?.Rewatch;

    void BeginRivalRun()
    {
        if (!IsReady) return;
        if (RivalDriver == null) Warn("The section has no rival driver; skipping the rival run.");
        if (RivalDriver == null || !EnsureBot())
        {
            // Without a rival the verdict reads RUN COMPLETE and shows the player's points alone.
            Current.HasRival = false;
            BeginAttempt();
            return;
        }

        Stretch stretch = Current;
        // Once a target stands, the run goes into Rewatch, so that neither the target nor its
        // trace is overwritten.
        rivalLive = stretch.HasRival ? stretch.Rewatch : stretch.Rival;
        rivalLive.Reset(bot.Car);
        GiveWay(rivalLive.Points);
        if (!stretch.HasRival) stretch.Trace.Clear();
        HideGhost();
        rivalScorer.Configure(bot.Car, externalTick: true);
        BriefBot(stretch);
        rivalLive.Points.SkillScale = RivalScoreSkillOverride > 0f ? RivalScoreSkillOverride : RivalDriver.scoreSkill;

        (rivalClock, Phase) = (0f, BattlePhase.RivalGrid);
        // A stretch of 450 m allows 450 / 9 + 12 = 62 s. Up to 297 m the floor of 45 s decides.
        rivalTimeout = MathF.Max(RivalTimeoutSeconds, stretch.JudgedLength / RivalTimeoutMetresPerSecond + RivalTimeoutBase);
        bool isIntro = StretchIndex == 0 && !stretch.HasRival && rivalTries == 0;
        Info($"Rival staged on {stretch.Section.Name}: {RivalDriver.DisplayName} in {bot.Car.Node.Name}.");
        BeginStaging(StageRival, ReleaseRival, isIntro, isIntro ? RivalTickSeconds : RetryTickSeconds);
    }

    /// <summary>
    /// Done for each run, because EnsureBot returns early for a bot it can reuse, while the section
    /// and the player's nitro stage may have changed.
    /// </summary>
    void BriefBot(Stretch stretch)
    {
        DriftBattleSectionDefinition section = stretch.Section;
        DriftBattleZoneLayout layout = stretch.Layout;
        bot.Car.ApplyCompetitiveUpgrades(
            CarUpgradePlan.For(botCar).InstalledAt(player.NitroUpgradeStage), BotCarSetup.ResolveBuild(botDriver, botCar, difficulty: null));
        (float rear, float front) = (rivalLive.Zones.RearOffset, rivalLive.Zones.FrontOffset);
        // Negative infinity is a limit that no place lies before, so a section without a crash
        // holds no mistake back.
        bot.SuppressPlannedMistakesBefore(section.rivalCrashAt > 0f ? section.rivalCrashAt : float.NegativeInfinity);
        layout.FillBotTargets(rear, front);
        bot.SetDriftZoneTargets(layout.BotStart, layout.BotEnd, layout.BotLateral, layout.Count);
        bot.Car.DriftAngleCeilingOverride = CeilingOf(section.rivalStage);
        bot.BeginDriftBattlePilot(section.Name, layout.StretchFor(section, rear, front));
    }

    /// <summary>
    /// Called as the count ends. The car gets its place and speed while its driver is still
    /// switched off by StageRival.
    /// </summary>
    void ReleaseRival()
    {
        (Phase, rivalClock) = (BattlePhase.RivalRun, 0f);
        EnterFlying();
        bot.SetRaceActive(true);
        BeginSpectating();
    }

    /// <summary>
    /// He comes to the gate as fast as the player will, who has the whole approach for it, and stays a little faster: his ghost is to slide
    /// ahead of the player, in sight.
    /// </summary>
    void EnterFlying()
    {
        (float power, float approach) = (player.PowerToWeight, Current.Section.judgedStart - Current.Section.approachStart);
        // With a power of 180 and an approach of 50 m, the cube root of 3 * 180 * 50 is 30, and
        // the lead makes it 34.8 m/s. The bend's limit is read 17 m past the gate, 5 m beyond
        // where he is put.
        float place = Current.Section.judgedStart + RivalHeadStart;
        // With all its power a car gains speed as the cube root of the way. Any faster than the bend allows, he would slide into the wall.
        float speed = MathF.Min(RivalLead * MathF.Cbrt(3f * power * approach), bot.TrackData.AllowedSpeedAt(place + RoomToBrake));
        bot.Car.TeleportToDistance(place, speed);
        // Evens out the two cars: with 180 for the player and 240 for the rival it is 1.16 * 180 /
        // 240 = 0.87.
        bot.Car.ExternalDrivePowerMultiplier = RivalLead * power / bot.Car.PowerToWeight;
        bot.Car.ExternalPaceMultiplier = RivalLead;
    }

    /// <summary>
    /// False means that no car could be spawned; bot is then null and the caller goes straight to
    /// the player's attempt.
    /// </summary>
    bool EnsureBot()
    {
        (BotDriverDefinition? driver, CarDefinition car) = (RivalDriver, RivalCar);
        if (bot.IsAlive() && botDriver == driver && botCar == car) return true;
        DestroyBot();
        bot = BotCarFactory.Spawn(
            driver, car, trackData, SelectionState.SelectedTrack, player.Node.Parent, Current.Section.approachStart, difficulty: null)!;
        if (bot == null)
        {
            Warn("The rival car could not be spawned.");
            return false;
        }
        (botDriver, botCar) = (driver!, car);
        bot.Car.SetNitroEnabled(false);
        bot.Car.DriftAngleCeilingOverride = CeilingOf(Current.Section.rivalStage);
        // Only a new car gets here, so a reused one does not get the handler twice.
        bot.Car.WallHit += OnRivalWall;
        ghost = DriftBattleRivalGhost.Build(bot.Car, Node)!;
        return true;
    }

    void DestroyBot()
    {
        ghost?.Destroy();
        bot.OrNull()?.Node.Destroy();
        bot = null!;
        botDriver = null!;
        botCar = null!;
        ghost = null!;
    }

    void StepRivalRun()
    {
        if (!bot.IsAlive())
        {
            // Nobody is left to watch.
            BeginAttempt();
            return;
        }
        rivalClock += Time.Step;
        CarController_V2 car = bot.Car;
        DriftBattleRunState before = rivalLive.Judge.State;
        // The state is read before this step and compared after it, which is how a gate knows that
        // its line was just crossed.
        rivalLive.StepJudge(car);
        PulseGates(before, rivalLive.Judge.State);
        rivalLive.StepScore(car, rivalScorer, zoneMesh);
        RecordTrace();
        // The crash comes first, since it settles the whole match and the run must not be finished
        // as well.
        if (RivalCrashIsDue) SettleRivalCrash();
        else if (rivalLive.Judge.State is DriftBattleRunState.Finished or DriftBattleRunState.Invalid || rivalClock > rivalTimeout)
            FinishRivalRun();
    }

    /// <summary>
    /// Also called while the car rolls out. The target's run is still not a re-watch then, although
    /// HasRival is already set.
    /// </summary>
    void RecordTrace()
    {
        DriftBattleRivalTrace trace = Current.Trace;
        if (IsRewatch || !bot.IsAlive()) return;
        if (trace.Empty && rivalLive.Judge.State != DriftBattleRunState.Waiting) trace.Begin(Time.Step, botCar);
        // Beyond the line the car moves with the frames, and by now it would be further on than the last one left it.
        Vector3 sinceFrame = bot.Car.ScriptedPoseActive ? (float)(Time.NowExact - lastFrame) * bot.Car.WorldVelocity : default;
        // At 30 m/s and 0.01 s after the last frame, the recorded place is 0.3 m ahead of the
        // body's.
        trace.Record(bot.Car.Rigidbody.Position + sinceFrame, bot.Car.Rigidbody.Rotation);
    }

    void FinishRivalRun()
    {
        Stretch stretch = Current;
        rivalLive.Points.Freeze(rivalScorer);
        LandRival();
        if (IsRewatch) Info($"Re-watch scored {rivalLive.Points.Total} points; the target stays {stretch.Rival.Points.Total}.");
        else
        {
            // Tries 0 and 1 lead to another run; the third is kept even if it is invalid, so the
            // player is not held up for good.
            if (!rivalLive.Valid && rivalTries < RivalRetries)
            {
                rivalTries++;
                Warn($"The rival run was not valid ({rivalLive.Judge.InvalidReason}). Trying again ({rivalTries}/{RivalRetries}).");
                BeginRivalRun();
                return;
            }
            if (!rivalLive.Valid) Warn("The rival never finished the section; its target counts as what it earned.");
            stretch.HasRival = true;
            Info($"Rival target {stretch.Rival.Points.Total} points. {Summarise(stretch.Rival.Judge)}");
        }
        Phase = BattlePhase.RivalLanding;
    }

    void LandRival()
    {
        // Reset before the check, so that the landing also ends when the car is gone: it then
        // counts as still and is over after 0.6 s.
        landingClock = rivalStillFor = 0f;
        if (!bot.IsAlive()) return;
        spectator.SetFinishStop(Coast(bot.Car) ?? bot.Car.RoadDistance);
        // The closing shot is too narrow for the gate's word, and would show half of it.
        finishGate?.SetBannerVisibility(0f);
        bot.SetRaceActive(false);
    }

    void StepRivalLanding()
    {
        RecordTrace();
        landingClock += Time.Step;
        bool rolling = bot.IsAlive() && SpeedOf(bot.Car) > RivalStillSpeed;
        // The stillness must be unbroken; one step above 0.5 m/s starts it again. The 4.2 s limit
        // covers a car that keeps rolling.
        rivalStillFor = rolling ? 0f : rivalStillFor + Time.Step;
        if (landingClock >= RivalLandingMaxSeconds || rivalStillFor >= RivalStillSeconds) EndRivalLanding();
    }

    /// <summary>
    /// In a lesson that is no match, the first showing is followed by the teacher's talk, and the
    /// attempt begins as its callback.
    /// </summary>
    void EndRivalLanding()
    {
        if (!CareerLesson || IsMatch || demonstrationPlayed)
        {
            handBack = true;
            BeginAttempt();
            return;
        }
        ParkBot();
        WatchCamera(player);
        (Phase, demonstrationPlayed) = (BattlePhase.Waiting, true);
        MapCareerEvents.PlayTrigger(careerConfig.MapEventId, MapCareerEvents.Trigger.DemonstrationComplete, BeginAttempt);
    }

    /// <summary>
    /// The car is only switched off, not destroyed, so that EnsureBot can use it again and
    /// StageRival can wake it.
    /// </summary>
    void ParkBot()
    {
        if (!bot.IsAlive()) return;
        bot.SetRaceActive(false);
        bot.Node.Active = false;
    }

    /// <returns>Where the car will stand, or null when nobody can bring it to rest.</returns>
    float? Coast(CarController_V2 car) =>
        RaceEndingDirector.Instance.Coast(car, road, MathF.Max(LandingDeceleration, car.ActualSpeed / LongestLandingSeconds));

    static float SpeedOf(CarController_V2 car) => RaceEndingDirector.Instance.SpeedOf(car);
}
