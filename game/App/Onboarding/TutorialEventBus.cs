namespace Vantor.App;

/// <summary>Something that happened in the game, which a tutorial may be waiting for.</summary>
public readonly record struct TutorialSignal(string Id, object? Payload)
{
    public string Id { get; } = Id ?? "";
}

/// <summary>Carries signals to the tutorials, so that no publisher has to know about them.</summary>
public static class TutorialEventBus
{
    public static event Action<TutorialSignal>? Raised;

    public static void Publish(string id, object? payload = null)
    {
        if (string.IsNullOrWhiteSpace(id) || SaveCoordinator.IsSandboxed) return;
        Raised?.Invoke(new TutorialSignal(id.Trim(), payload));
    }
}

/// <summary>The ids of the signals.</summary>
public static class TutorialSignals
{
    public const string StarterCarChosen = "onboarding.starter_car_chosen";
    public const string FirstDriveCompleted = "onboarding.first_drive_completed";
    public const string DriverNameSaved = "onboarding.driver_name_saved";
    public const string SeasonCompleted = "career.season_completed";

    public static string ScreenOpened(Type screen) => screen == null ? "" : "screen.opened." + screen.Name;

    public static string PerformanceStageCompleted(int stage) => $"performance.stage_completed.{stage}";
}
