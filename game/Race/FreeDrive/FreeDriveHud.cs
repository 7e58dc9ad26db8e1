/*
 * Draws the state of the free drive it sits under and passes the player's choices on to it.
 * OnEnable finds the FreeDrive among its parents and follows the manager's events, which set the
 * banner's words through Show. OnLateFrame then refreshes gauge, nitro, clock and distance, and
 * decides by game state and pause what fades in or out. All composed text goes through HudText, so
 * one text must be taken out before the next Begin.
 */
using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.UI.Hud;

namespace Vantor.Race;

/// <summary>The screen over a free drive: clock and distance, gauge and nitro, the stage's title, and the choices before a start.</summary>
public sealed class FreeDriveHud : Component
{
    const float CountSeconds = 1.1f, GoSeconds = 0.6f, FadeSeconds = 0.25f;
    const int Decimals = 2;

    [Authored] GaugeClusterHost gaugeHost;
    [Authored] NitroButton nitroButton;
    [Authored] Text clock, distance, heading, title, subtitle;
    [Authored] OpacityGroup banner, choices, startHint;

    FreeDrive drive;
    float bannerLeft;
    string stageHeading;

    public void Restart() => drive.Restart();

    public void NextStage() => drive.NextStage();

    public void NextCar() => drive.NextCar();

    public void NextHour() => drive.NextHour();

    public void SwitchWeather() => drive.SwitchWeather();

    public void SwitchView() => drive.SwitchView();

    public void SwitchPause() => drive.SwitchPause();

    protected override void OnEnable()
    {
        drive = Node.FindInParents<FreeDrive>();
        // Without a FreeDrive above it these three subscriptions are skipped, and OnLateFrame
        // returns before it draws.
        drive?.Manager.StateChanged += ShowState;
        drive?.Manager.ContentSpawned += ShowStage;
        drive?.Manager.CountdownTick += ShowCount;
        GaugeClusterSettings.Changed += gaugeHost.ApplyPreferences;
    }

    protected override void OnDisable()
    {
        drive?.Manager.StateChanged -= ShowState;
        drive?.Manager.ContentSpawned -= ShowStage;
        drive?.Manager.CountdownTick -= ShowCount;
        GaugeClusterSettings.Changed -= gaugeHost.ApplyPreferences;
    }

    protected override void OnLateFrame()
    {
        if (drive?.Car == null) return;
        gaugeHost.UpdateTelemetry(drive.Car, Time.Frame);
        nitroButton.Refresh(drive.Car, chargeInFlight: 0f);
        ShowClockAndDistance();

        GameManager game = drive.Manager;
        // Loading, Finished and a pause all count as waiting, which keeps banner and choices up
        // whatever bannerLeft says.
        bool waiting = game.CurrentState != GameState.Racing || drive.IsPaused;
        // May run below zero. While racing, it alone holds the banner: "GO!" stays for 0.6 seconds
        // and then fades.
        bannerLeft -= Time.Frame;
        heading.Value = drive.IsPaused ? "PAUSED" : stageHeading;
        Fade(banner, waiting || bannerLeft > 0f);
        Fade(choices, waiting);
        Fade(startHint, game.CurrentState == GameState.Loading && !drive.IsPaused);
    }

    void ShowClockAndDistance()
    {
        ComposeClock(drive.StageSeconds);
        HudText.Apply(clock);
        HudText.Begin();
        FinishLineTrigger run = FinishLineTrigger.Instance;
        // An endless run shows the distance driven, any other the distance left. 12500 m read as
        // 12.50 km; Scale and AppendFixed need the same number of decimals.
        HudText.AppendFixed(HudText.Scale((run.Endless ? run.RaceProgress : run.RemainingDistance) / 1000f, Decimals), Decimals);
        HudText.Append(" km");
        HudText.Apply(distance);
    }

    static void ComposeClock(float seconds)
    {
        HudText.Begin();
        HudText.AppendClock(HudText.Scale(seconds, Decimals), Decimals);
    }

    static void Fade(OpacityGroup group, bool shown)
    {
        // A frame of 0.05 seconds moves alpha by 0.2, so a full fade takes five. Raycasts switch
        // at once, so a group that is fading out no longer blocks them.
        group.Alpha = Maths.MoveTowards(group.Alpha, shown ? 1f : 0f, Time.UnscaledFrame / FadeSeconds);
        group.BlocksRaycasts = shown;
    }

    void ShowStage()
    {
        DriveSetup setup = drive.Setup;
        // After a failed start the reason takes the place of the car's name. Zero seconds let the
        // banner go as soon as racing begins.
        Show(drive.Failure ?? setup.Car.DisplayName, setup.Track.CourseTitle(setup.Stage.Id), setup.Stage.AuthoredName, seconds: 0f);
    }

    void ShowCount(int remaining) => Show("", remaining > 0 ? $"{remaining}" : "GO!", "", remaining > 0 ? CountSeconds : GoSeconds);

    void ShowState(GameState state)
    {
        if (state != GameState.Finished) return;
        ComposeClock(drive.StageSeconds);
        string time = $"{HudText.Composed}";
        string place = RaceSession.Instance.TryGetPlayerPosition(out int position, out int field) ? $"PLACE {position} OF {field}" : "";
        // The report's own detail goes before the place, which is empty when the player has no
        // position.
        Show(RaceEndReport.Headline, time, RaceEndReport.Detail.OrIfEmpty(place), seconds: 0f);
    }

    void Show(string above, string large, string below, float seconds) =>
        (stageHeading, title.Value, subtitle.Value, bannerLeft) = (above, large, below, seconds);
}
