/*
 * Spawns a level's track under this component's node the first time it is enabled, then hands its
 * renderer the authored camera and, if asked, shows the authored time and weather. Track stays
 * null when the level cannot be opened. Where the scene and the level both bring a fake light
 * manager, the scene's is left serving.
 */
using System.Diagnostics;
using Vantor.Rendering;

namespace Vantor.Track;

/// <summary>Puts a baked level into a scene as its backdrop.</summary>
public sealed class LevelScenery : Component
{
    [Authored] public string levelKey;
    [Authored(Optional = true)] public Camera eye;
    [Authored] public TrackTimeOfDay time;
    [Authored] public TrackWeather weather;
    [Authored] public bool showLook = true;

    bool spawned;

    public string LevelKey => levelKey;
    [AllowNull] public LevelTrack Track { get; private set; }

    protected override void OnEnable()
    {
        if (spawned) return;
        // Set before spawning, so a level that failed to open is not tried again on the next
        // enable.
        spawned = true;
        var clock = Stopwatch.StartNew();
        Track = LevelTrack.Spawn(levelKey, Node);
        if (Track == null) return;

        if (Track.Renderer != null) Track.Renderer.eyeCamera = eye;
        if (showLook) Track.ShowLook(new TrackConditions(time, weather));
        LeaveLightsToTheScene();
        Log.Info($"[LevelScenery] {Node.Name}: level {levelKey} spawned in {clock.Elapsed.TotalMilliseconds:0.0} ms "
            + $"(cook {Track.LastCookMilliseconds:0.0} ms).");
    }

    void LeaveLightsToTheScene()
    {
        var outer = Node.Parent?.FindInParents<FakeLightManager>();
        var own = Track.Node.FindInChildren<FakeLightManager>();
        // A lone manager keeps serving as it is.
        if (outer == null || own == null) return;
        own.Enabled = false;

        // The manager enabled last is the one that serves.
        outer.Enabled = false;
        outer.Enabled = true;
    }
}
