using Vantor.App;
using Vantor.Cutscenes;
using Vantor.Environment;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Track;

namespace Vantor.Audio;

/// <summary>
/// The sound of the world round the road, or of the garage: beds, calls and whooshes by the hour, the weather, the speed and the
/// place. It runs on unscaled time.
/// </summary>
public sealed class AmbienceController : Component
{
    const float ZoneTickSeconds = 0.1f, ZoneSmoothSeconds = 0.6f;
    const float OpenCutoff = 22000f, NitroCutoff = 2400f;

    readonly AmbienceScene scene = new();
    AmbienceBeds beds;
    AmbienceSpots spots;
    AmbienceWhooshes whooshes;
    int appliedVersion = -1;
    bool missingWarned, wasPaused, snapZones = true;
    Vector3 zoneTarget = Vector3.One;
    float nextZoneTick, nitroCutoff = OpenCutoff, writtenCutoff;

    static AmbienceController() => GameLoop.Resetting += ResetStatics;

    public static AmbienceController? Instance { get; private set; }

    /// <summary>The garage is on the screen: its own ambience plays, in its own room, and the music steps back.</summary>
    public static bool GarageActive { get; private set; }

    public float ZoneWind => scene.Zone.X;
    public float ZoneFoliage => scene.Zone.Y;
    public float ZoneLife => scene.Zone.Z;

    /// <summary>-1 while there is no place on a road.</summary>
    public float ZoneMetres { get; private set; } = -1f;

    static int TimeIndex =>
        TrackConditionApplier.Current.TimeOfDay switch { TrackTimeOfDay.Night => 2, TrackTimeOfDay.Sunset => 1, _ => 0 };

    bool IsOnRoad => scene.Profile != null && !GarageActive;

    public static void SetGarageActive(bool active) => GarageActive = active;

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow() => Instance ??= SoundHost.Create("[Ambience]").Add<AmbienceController>();

    public static void ResetStatics() => (Instance, GarageActive) = (null, false);

    /// <summary>Has other threads read the sounds of a race that is about to show.</summary>
    public void ReadAhead(AmbienceProfile profile)
    {
        if (profile == null || !HasSettings()) return;
        var now = (scene.Time, scene.Raining);
        (scene.Time, scene.Raining) = (TimeIndex, WorldRainController.IsRaining);
        foreach (AudioClip clip in beds.ClipsFor(profile).Concat(spots.ClipsFor(profile))) clip.LoadAudioData(forLong: true);
        (scene.Time, scene.Raining) = now;
    }

    protected override void OnCreate() => (beds, spots, whooshes) = (new(Node, scene), new(Node, scene), new(Node, scene));

    protected override void OnFrame()
    {
        if (!HasSettings()) return;
        scene.Held = wasPaused || AudioListener.Paused;
        wasPaused = AudioListener.Paused;
        ChooseSounds();
        FollowSpeed();
        FollowZones();
        beds.Update();
        spots.Update();
        whooshes.Update(IsOnRoad);
        MuffleOutside();
    }

    bool HasSettings()
    {
        scene.Settings ??= AmbienceSettings.LoadDefault()!;
        if (scene.Settings == null && !missingWarned) Log.Warning("[Ambience] AmbienceSettings is missing: the world is silent.");
        missingWarned = scene.Settings == null;
        return !missingWarned;
    }

    void ChooseSounds()
    {
        AmbienceProfile? profile = GarageActive ? scene.Settings.garageProfile
            : ShouldPlay() ? TrackConditionApplier.CurrentTrack.OrNull()?.AmbienceProfile : null;
        var wanted = (profile, GarageActive ? 0 : TimeIndex, WorldRainController.IsRaining, AmbienceSettings.Version);
        if (wanted == (scene.Profile, scene.Time, scene.Raining, appliedVersion)) return;
        snapZones |= profile != scene.Profile;
        (scene.Profile, scene.Time, scene.Raining, appliedVersion) = wanted;
        beds.Rebuild();
        spots.Rebuild();
    }

    bool ShouldPlay()
    {
        if (CutsceneRunner.StagesWorld) return true;
        if (GameManager.Instance is not { } race) return false;
        if (LastRaceReplayManager.Watched != null && scene.Settings.playDuringReplay) return true;
        // Behind the results of a job or a drift match, and what follows them, the run still stands.
        if (GameManager.IsRunUnderWay && RadioController.Instance is { Mode: RadioMode.Menu }) return scene.Settings.playWhileFinished;
        // From the first picture on, also while a job's car pulls out or somebody talks before GO.
        return (GameManager.IsRunUnderWay && !race.SpawnInProgress) || race.CountdownActive
            || (race.CurrentState == GameState.Finished && scene.Settings.playWhileFinished);
    }

    void FollowSpeed()
    {
        // A lesson that holds the clock holds the wind too.
        float kmh = IsOnRoad ? WatchedCar.Speed * 3.6f * CarAudioDuck.Target : 0f;
        if (!float.IsFinite(kmh)) return;
        float factor = Maths.Clamp01((kmh - scene.Settings.speedMinKmh) / Math.Max(1f, scene.Settings.speedRangeKmh));
        float rate = 1f / Math.Max(0.01f, scene.Settings.speedSmoothSeconds);
        scene.Kmh = Smooth.Towards(scene.Kmh, kmh, rate, Time.UnscaledFrame);
        scene.SpeedFactor = Smooth.Towards(scene.SpeedFactor, factor, rate, Time.UnscaledFrame);
    }

    void FollowZones()
    {
        if (!IsOnRoad || scene.Profile.zones.Count == 0) AimZones(-1f, Vector3.One);
        else if (snapZones || Time.UnscaledNow >= nextZoneTick) ReadZones(TrackConditionApplier.CurrentTrack!);
        scene.Zone = Smooth.Towards(scene.Zone, zoneTarget, 1f / ZoneSmoothSeconds, Time.UnscaledFrame);
    }

    void ReadZones(RaceTrack road)
    {
        nextZoneTick = Time.UnscaledNow + ZoneTickSeconds;
        if (WatchedCar.DistanceOn(road) is not { } driven) return;
        float metres = road.RawDistance(driven);
        AmbienceZones.Evaluate(scene.Profile.zones, metres, road.SplineLength, out float wind, out float foliage, out float life);
        AimZones(metres, new Vector3(wind, foliage, life));
    }

    void AimZones(float metres, Vector3 target)
    {
        (ZoneMetres, zoneTarget) = (metres, target);
        if (snapZones) (scene.Zone, snapZones) = (target, false);
    }

    // Nitro narrows the world as a tunnel does; whichever closes it more is heard.
    void MuffleOutside()
    {
        float focus = WatchedCar.Nitro?.Pressure01 ?? 0f, wanted = Maths.Lerp(OpenCutoff, NitroCutoff, focus * focus);
        nitroCutoff = Smooth.Towards(nitroCutoff, wanted, wanted < nitroCutoff ? 9f : 4f, Time.UnscaledFrame);
        if (focus <= 0.001f && nitroCutoff >= OpenCutoff - 10f) nitroCutoff = OpenCutoff;
        float cutoff = Math.Min(nitroCutoff, AudioAreaTracker.OutsideCutoffHz);
        if (Math.Abs(cutoff - writtenCutoff) >= 0.5f) AudioRouting.Mixer?.SetFloat("OutsideCutoff", writtenCutoff = cutoff);
    }
}
