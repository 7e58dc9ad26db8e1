using Vantor.Track;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Race;

// How every run begins: a wipe, under which the car is placed, then three, two, one.
public sealed partial class DriftBattlePrototypeController
{
    const float FirstTickSeconds = 1f, RivalTickSeconds = 0.8f, RetryTickSeconds = 0.6f;
    const float IntroWipeScale = 0.9f, QuickWipeScale = 0.65f, WipeHoldSeconds = 0.12f, RivalParkBehind = 150f;
    const string TurnCue = "YOUR TURN";

    readonly DriftBattleSpectator spectator = new();
    HologramRaceGate startGate, finishGate;
    Routine? staging;

    /// <summary>Only the newest staging may place a car or release a run.</summary>
    int handoverSerial;

    bool gatesPending, turnCuePending;

    /// <summary>The cars have not been placed yet.</summary>
    public bool IsCovering { get; private set; }

    static MenuUIManager? WipeHost => MenuNavigator.Instance?.Host ?? Scenes.Find<MenuUIManager>();

    void BeginStaging(Action place, Action release, bool isIntro, float tickSeconds)
    {
        StopStaging();
        staging = StartRoutine(Stage(++handoverSerial, place, release, isIntro, tickSeconds));
    }

    void StopStaging()
    {
        IsCovering = false;
        handoverSerial++;
        if (staging == null) return;
        StopRoutine(staging);
        staging = null;
        game?.PresentExternalCountdown(0);
        // Nobody sets off now.
        RacingHudScreenView.Current?.HideCountdown();
    }

    IEnumerator Stage(int serial, Action place, Action release, bool isIntro, float tickSeconds)
    {
        IsCovering = true;
        if (game.HeldForReveal)
        {
            PlaceUnderCover(serial, place, isIntro);
            while (game.HeldForReveal) yield return null;
            StageCountdownShot(isIntro);
        }
        else if (WipeHost is { IsRunning: true } host)
        {
            // The host runs the wipe, so that it opens again even if this staging is dropped, and this goes on even if the wipe breaks.
            yield return host.StartRoutine(host.RunDitheredTransition(
                () => PlaceUnderCover(serial, place, isIntro), durationScale: isIntro ? IntroWipeScale : QuickWipeScale,
                minimumHoldSeconds: WipeHoldSeconds));
        }
        else PlaceUnderCover(serial, place, isIntro);
        // A wipe opens on through a pause, but the count waits for its end.
        while (Hud is { IsPaused: true }) yield return null;
        if (serial != handoverSerial) yield break;

        if (turnCuePending) Hud?.CueTurn(TurnCue);
        turnCuePending = false;
        for (int remaining = 3; remaining > 0; remaining--)
        {
            game.PresentExternalCountdown(remaining);
            yield return Engine.Wait.Seconds(tickSeconds);
        }
        game.PresentExternalCountdown(0);
        staging = null;
        release();
    }

    void PlaceUnderCover(int serial, Action place, bool isIntro)
    {
        if (!this.IsAlive() || serial != handoverSerial || HasQuit || !player.IsAlive()) return;
        IsCovering = false;
        // A match that is driven again comes from its results.
        if (MenuNavigator.Instance is { } navigator && navigator.CurrentScreen == MenuNavigator.PostRace) navigator.ReturnToDriving();
        if (gatesPending) StandGates();
        startGate?.SetBannerVisibility(1f);
        finishGate?.SetBannerVisibility(1f);
        place();
        StageCountdownShot(isIntro);
        // The wipe opens on the picture of the countdown, which has no instruments yet.
        game.CountdownActive = true;
    }

    static void StageCountdownShot(bool isIntro) =>
        GameManager.GameplayCamera?.StageCountdownShot(isIntro ? StagedCountdownShot.Orbit : StagedCountdownShot.Chase);

    void StagePlayer()
    {
        RaceEndingDirector.Instance.Release();
        ParkBot();
        EndSpectating();
        player.SetFrozen(true);
        player.TeleportToDistance(Current.Section.approachStart);
        WatchCamera(player);
    }

    void StageRival()
    {
        RaceEndingDirector.Instance.Release();
        EndSpectating();
        player.SetFrozen(true);
        player.TeleportToDistance(road.AdvanceRaceDistance(Current.Section.approachStart, -RivalParkBehind));
        if (!bot.IsAlive()) return;
        bot.Node.Active = true;
        bot.SetRaceActive(false);
        bot.Car.TeleportToDistance(Current.Section.approachStart);
        WatchCamera(bot.Car);
    }

    /// <summary>Their letters would stand behind those of the results. The next stretch sets them up again.</summary>
    public void HideGates()
    {
        startGate?.Hide();
        finishGate?.Hide();
    }

    void StandGates()
    {
        gatesPending = false;
        startGate ??= new Node("DriftBattle_Start", Node).Add<HologramRaceGate>();
        finishGate ??= new Node("DriftBattle_Finish", Node).Add<HologramRaceGate>();
        RaceGateDirector.PlaceOnRoad(road, startGate, Current.Section.judgedStart, widthPadding: 0f);
        RaceGateDirector.PlaceOnRoad(road, finishGate, Current.Section.judgedEnd, widthPadding: 0f);
        startGate.ShowStart();
        finishGate.ShowFinish();
        zoneMesh?.Build(road, Current.Layout);
    }

    void PulseGates(DriftBattleRunState before, DriftBattleRunState after)
    {
        if (before == after) return;
        if (after == DriftBattleRunState.Running) startGate?.Pulse();
        else if (after == DriftBattleRunState.Finished) finishGate?.Pulse();
    }

    void WatchCamera(CarController_V2 car)
    {
        EndSpectating();
        GameManager.GameplayCamera?.WatchCar(car);
    }

    void BeginSpectating()
    {
        if (GameManager.GameplayCamera is not { } camera || !bot.IsAlive() || rivalLive == null) return;
        spectator.Begin(bot.Car, rivalLive.Judge, road, trackData!, Current.Section);
        (camera.ExternalShot, camera.ExternalDrop) = (spectator.TryGetPose, DriftBattleSpectator.PictureDrop);
        // The first shots look past the gate's word, and would show pieces of it.
        startGate?.SetBannerVisibility(0f);
    }

    /// <summary>A battle that was left goes only as the next run begins, which may have a shot of its own by then.</summary>
    void EndSpectating()
    {
        if (GameManager.GameplayCamera is { } camera && camera.ExternalShot == spectator.TryGetPose) camera.ExternalShot = null;
    }
}
