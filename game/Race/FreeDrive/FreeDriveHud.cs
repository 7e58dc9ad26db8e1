using Vantor.Engine.UI;
using Vantor.UI.Hud;

namespace Vantor.Race;

/// <summary>The screen over a free drive: clock and distance, gauge and nitro, the stage's title, and the choices before a start.</summary>
public sealed class FreeDriveHud : Component
{
    const float BannerSeconds = 4f, FadeSeconds = 0.25f;
    const int Decimals = 2;

    [Authored] GaugeClusterHost gaugeHost;
    [Authored] NitroButton nitroButton;
    [Authored] Text clock, distance, heading, title, subtitle;
    [Authored] OpacityGroup banner, choices, startHint;

    FreeDrive drive;
    float bannerLeft;
    string lastResult, stageHeading;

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
        drive?.StageBegan += ShowStage;
        drive?.StageFinished += NoteResult;
        GaugeClusterSettings.Changed += gaugeHost.ApplyPreferences;
    }

    protected override void OnDisable()
    {
        drive?.StageBegan -= ShowStage;
        drive?.StageFinished -= NoteResult;
        GaugeClusterSettings.Changed -= gaugeHost.ApplyPreferences;
    }

    protected override void OnLateFrame()
    {
        if (drive?.Car == null) return;
        gaugeHost.UpdateTelemetry(drive.Car, Time.Frame);
        nitroButton.Refresh(drive.Car, chargeInFlight: 0f);

        ComposeClock(drive.StageSeconds);
        HudText.Apply(clock);
        HudText.Begin();
        HudText.AppendFixed(HudText.Scale((drive.Road.RaceLength - drive.Progress) / 1000f, Decimals), Decimals);
        HudText.Append(" km");
        HudText.Apply(distance);

        bool waiting = !drive.IsUnderWay || drive.IsPaused;
        bannerLeft -= Time.Frame;
        heading.Value = drive.IsPaused ? "PAUSED" : stageHeading;
        Fade(banner, waiting || bannerLeft > 0f);
        Fade(choices, waiting);
        Fade(startHint, !drive.IsUnderWay && !drive.IsPaused);
    }

    static void ComposeClock(float seconds)
    {
        HudText.Begin();
        HudText.AppendClock(HudText.Scale(seconds, Decimals), Decimals);
    }

    static void Fade(OpacityGroup group, bool shown)
    {
        group.Alpha = Maths.MoveTowards(group.Alpha, shown ? 1f : 0f, Time.UnscaledFrame / FadeSeconds);
        group.BlocksRaycasts = shown;
    }

    void NoteResult(float seconds)
    {
        ComposeClock(seconds);
        lastResult = $"{drive.Setup.Stage.DisplayName}   {HudText.Composed}";
    }

    void ShowStage()
    {
        DriveSetup setup = drive.Setup;
        stageHeading = lastResult ?? setup.Car.DisplayName;
        title.Value = setup.Track.CourseTitle(setup.Stage.Id);
        subtitle.Value = setup.Stage.AuthoredName;
        (bannerLeft, lastResult) = (drive.IsUnderWay ? BannerSeconds : 0f, null);
    }
}
