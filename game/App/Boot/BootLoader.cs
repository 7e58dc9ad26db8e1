/*
 * Starts the game from the boot scene. OnCreate starts the clock and memory trace, puts up the
 * cover with a turning rim or a plain label, and starts LoadMainScene, which waits briefly and
 * then loads the main scene in the background. Success removes this scene in the middle of that
 * routine, so its last lines run only when the load has failed. The BootHandoff is kept across
 * scenes and takes the cover away by itself.
 */
using Vantor.UI.Widgets;

namespace Vantor.App;

/// <summary>The root of the boot scene: it sets the device up, shows the cover, and loads the main scene behind it.</summary>
public sealed class BootLoader : Component
{
    public const string MainSceneName = "Main";
    public const string DamagedNotice = "Some of Vantor's files are missing or damaged. Put its folder back as it came; your career is kept elsewhere.";

    const string LastLoadingRimKey = "Boot.LastLoadingRimIndex";
    const float StartDelaySeconds = 0.25f, HeartbeatSeconds = 5f;

    [Authored] BootHandoff handoff;
    [Authored] Node loadingLabel;
    [Authored(Optional = true)] RimSpinner? spinner;

    // Paths of wheels: only the one whose turn it is gets loaded.
    [Authored] string[] loadingRims = [];

    double bootStartedAt;

    public double Elapsed => Time.Real - bootStartedAt;

    /// <summary>The rims take turns from one start to the next.</summary>
    public static Mesh? PickLoadingRim(string[] rims, Func<string, Mesh?> load)
    {
        // With three rims and 2 stored, first is 3 and the remainder below brings it back to 0. A
        // missing or outdated index also starts at 0.
        int last = Preferences.GetInt(LastLoadingRimKey, -1), first = last < 0 || last >= rims.Length ? 0 : last + 1;
        for (int i = 0; i < rims.Length; i++)
        {
            int index = (first + i) % rims.Length;
            // A rim that cannot be loaded is passed over for the next, once around at most. If
            // none loads, or the list is empty, the result is null and nothing is stored.
            if (load(rims[index]) is not { } mesh) continue;
            Preferences.SetInt(LastLoadingRimKey, index);
            Preferences.Save();
            return mesh;
        }
        return null;
    }

    protected override void OnCreate()
    {
        if (Application.IsDevelopmentBuild) Log.Info(DeviceCapabilityService.Describe());
        // Elapsed counts from here, so this has to be set before the load routine starts.
        bootStartedAt = Time.Real;
        BootMemoryTrace.Mark("boot scene awake");
        BootMemoryTrace.StartSampling(intervalSeconds: 0.5f, stopAfterSeconds: 90f);
        VantorAnalytics.TrackBootSceneReached();
        Log.Info("[BootTiming] Boot scene awake.");
        ShowOverlay();
        if (!BenchmarkRunner.HoldsBoot) StartRoutine(LoadMainScene());
    }

    static void OnLoaded(string scene)
    {
        // Static, and takes itself off after one call, because the component that subscribed it
        // goes away with the boot scene.
        Scenes.Loaded -= OnLoaded;
        BootMemoryTrace.Mark("main scene activated");
    }

    static Mesh? LoadRim(string wheel) => RimSpinner.ExtractRimMesh(Assets.Load<WheelDefinition>(wheel));

    void ShowOverlay()
    {
        // Without this the cover would vanish with the boot scene, before the title has drawn
        // anything.
        handoff.Node.KeepAcrossScenes();
        Mesh? rim = spinner == null ? null : PickLoadingRim(loadingRims, LoadRim);
        // The label stands in for the wheel: it shows only when there is no spinner or no rim
        // could be loaded.
        loadingLabel.Active = rim == null;
        if (rim == null) return;
        spinner!.SetRim(rim);
        (spinner.Node.Active, handoff.Spinner) = (true, spinner.Node);
    }

    // Once the main scene has come, this one is gone, and these steps with it.
    IEnumerator LoadMainScene()
    {
        yield return null;
        yield return Wait.RealSeconds(StartDelaySeconds);
        BootMemoryTrace.Breakdown("before Main loads");
        BootMemoryTrace.Mark("main scene load requested");
        // Subscribed before the load is requested, so that its completion cannot be missed.
        Scenes.Loaded += OnLoaded;
        SceneLoad load = Scenes.LoadInBackground(MainSceneName);
        Log.Info($"[BootTiming] Main scene load requested at {Elapsed:F2}s.");
        // Starting at 0 makes the first pass report at once; after a report at 0.3 s the next
        // comes at 5.3 s or later.
        for (double heartbeat = 0; !load.IsDone;)
        {
            if (Elapsed >= heartbeat)
            {
                heartbeat = Elapsed + HeartbeatSeconds;
                BootMemoryTrace.Mark($"main load {load.Progress:P0}");
                Log.Info($"[BootTiming] Main load progress {load.Progress:P0} at {Elapsed:F2}s.");
            }
            yield return null;
        }
        Log.Error("[BootTiming] Main scene load request returned null.");
        // The cover otherwise waits for booting to end, which a failed load may never bring about.
        handoff.Release();
        SystemNotice.Show(DamagedNotice);
        Application.Quit();
    }
}
