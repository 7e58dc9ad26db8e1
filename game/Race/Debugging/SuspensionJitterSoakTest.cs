/*
 * Runs an open-ended suspension test as one coroutine: it waits for the game and menus, selects
 * track and car, launches the race through the menus, waits for the spawn, configures the car and
 * leaves it driving. Begin puts the test on a node that survives scene changes, and a second one
 * is turned away. A failed step disables the component, which Run checks before it goes on.
 * OnDestroy releases the probe, the log and the copied driver.
 */
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Race;

/// <summary>For the makers: has a car on its smallest wheels and lowest stance driven round and round, and logs its suspension.</summary>
public sealed partial class SuspensionJitterSoakTest : Component
{
    public const string TrackId = "Dadoruri", CarSearchName = "Zidoza";

    const float ReadySeconds = 30f, LaunchSeconds = 20f, LaunchRetrySeconds = 0.2f, SettleSeconds = 5f;

    string carName = CarSearchName;
    bool contentSpawned;

    public static SuspensionJitterSoakTest? Instance { get; private set; }
    public static string LastLogPath { get; private set; } = "";

    /// <returns>False when one is running already.</returns>
    public static bool Begin(string carName = CarSearchName)
    {
        if (Instance.IsAlive()) return false;
        var node = new Node("Suspension Jitter Soak Test");
        node.KeepAcrossScenes();
        // The name is set before the component is added, so the routine that OnCreate starts
        // already finds it.
        node.Add(new SuspensionJitterSoakTest { carName = carName });
        return true;
    }

    protected override void OnCreate()
    {
        if (Instance.IsAlive())
        {
            // The surplus test removes itself without becoming Instance, and the comparison in
            // OnDestroy then leaves the running one registered.
            Node.Destroy();
            return;
        }
        Instance = this;
        StartRoutine(Run());
    }

    protected override void OnDestroy()
    {
        GameManager.Instance?.ContentSpawned -= NoteSpawn;
        // The probe flushes the writer as it closes, so it must go before the writer is disposed.
        // Each may be null if the test ended before the car was configured.
        probe?.Close();
        writer?.Dispose();
        runtimeDriver?.Destroy();
        if (Instance == this) Instance = null;
    }

    IEnumerator Run()
    {
        Time.Scale = 1f;
        yield return WaitFor(() => GameManager.Instance != null && MenuNavigator.Instance != null, ReadySeconds,
            "GameManager/MenuNavigator did not become ready.");
        if (!Enabled || !SelectRace()) yield break;

        GameManager game = GameManager.Instance;
        // Subscribed before the launch, since a spawn that went unheard would leave the later wait
        // to time out.
        game.ContentSpawned += NoteSpawn;
        // The condition itself asks for the race, so every poll is a launch attempt: one about
        // every 0.2 s for 20 s, roughly 100 at most.
        yield return WaitFor(() => MenuNavigator.Instance?.StartRace(RunTicket.ToOrigin(RunKind.Debug)) == true, LaunchSeconds,
            "The production race launcher did not accept the soak-test race.", LaunchRetrySeconds);
        if (!Enabled) yield break;

        yield return WaitFor(() => contentSpawned && game.PlayerCar != null && game.Track != null, ReadySeconds,
            $"{TrackId} or the {carName} did not finish spawning.");
        if (!Enabled || !ConfigureCar(game.PlayerCar)) yield break;

        yield return Wait.RealSeconds(SettleSeconds);
        // The run is given no end of its own: the session is switched off and the distance finish
        // is held.
        RaceSession.Instance.Enabled = false;
        FinishLineTrigger.Instance.HoldDistanceFinish(0f);
        Log.Info($"[SuspensionSoak] Running indefinitely. Log: {LastLogPath}");
    }

    bool SelectRace()
    {
        TrackDefinition? track = ContentRegistry.GetTrackById(TrackId);
        // Finds the first car whose id, display name or name contains the text, whatever its case.
        CarDefinition? model = Array.Find(DriveSetup.Cars, car => new[] { car.Id, car.DisplayName, car.Name }
            .Any(name => name.Contains(carName, StringComparison.OrdinalIgnoreCase)));
        if (track == null || model == null) return Fail($"Content missing. track={track != null}, {carName}={model != null}");

        (SelectionState.SelectedTrack, SelectionState.SelectedGameMode) = (track, GameMode.Timed);
        RankedContext.Clear();
        VersusContext.Clear();
        StoryRaceContext.Begin(new RaceConfig
        {
            Track = track,
            LoanerCar = model,
            Mode = StoryRaceMode.Sprint,
            IsCustomRace = true,
            UseFullLoop = true,
            Title = "SUSPENSION JITTER SOAK",
            Subtitle = $"{carName.ToUpperInvariant()} / MIN WHEELS / LOWEST STANCE",
        });
        return true;
    }

    /// <summary>
    /// Tests the condition before the deadline, so one that already holds costs no wait. A timeout
    /// does not stop the caller; it only disables the component, and so Run has to look at Enabled
    /// after each wait.
    /// </summary>
    IEnumerator WaitFor(Func<bool> done, float seconds, string failure, float interval = 0f)
    {
        float deadline = Time.UnscaledNow + seconds;
        while (!done())
        {
            if (Time.UnscaledNow > deadline)
            {
                Fail(failure);
                yield break;
            }
            yield return Wait.RealSeconds(interval);
        }
    }

    void NoteSpawn() => contentSpawned = true;

    bool Fail(string reason)
    {
        Log.Error($"[SuspensionSoak] {reason}");
        // The assignment yields false, which lets callers log, disable the test and return failure
        // in one statement.
        return Enabled = false;
    }
}
