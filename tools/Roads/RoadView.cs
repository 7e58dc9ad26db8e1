using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Track;

namespace Vantor.Tools;

public enum Viewpoint { Driver, Chase, Above }

/// <summary>A spawned level with a camera that can be put anywhere along its road.</summary>
public sealed class RoadView
{
    /// <summary>Traffic keeps left.</summary>
    const float Lane = -1.2f;

    /// <summary>The beam of the car that is not drawn.</summary>
    readonly VantorHeadlightEmitter headlight = new Node("Headlight")
        .Add(new Light
        {
            kind = LightKind.Spot, color = new(1f, 0.97f, 0.89f), intensity = 230, range = 85,
            innerSpotAngle = 26, spotAngle = 92,
        })
        .Node.Add<VantorHeadlightEmitter>();

    /// <param name="name">A stage's id, or a level's key for its whole road.</param>
    public RoadView(string name)
    {
        Track = (LevelTrack.Exists(name) ? LevelTrack.Spawn(name) : SpawnStage(name))
            ?? throw new UsageException($"\"{name}\" is neither a stage nor one of {string.Join(", ", LevelKeys)}.");
        StreetLightPoolDraper.DrapeAllUnder(Track);
        Camera = new Node("Camera").Add(new Camera { isMain = true, far = Track.CameraFarPlane });
    }

    public static IEnumerable<string> LevelKeys => Assets.PathsIn(LevelTrack.ResourcesFolder)
        .Select(path => path.Split('/')[1]).Distinct().Where(key => Assets.Exists(LevelTrack.PathResource(key)));

    public LevelTrack Track { get; }
    public Camera Camera { get; }

    public void Destroy()
    {
        foreach (var part in (Component[])[Track, Camera, headlight]) part.Node.DestroyNow();
    }

    /// <summary>The road of a stage, set to be raced over that stage; null when there is none.</summary>
    public static LevelTrack SpawnStage(string stageId)
    {
        var track = Array.Find(ContentRegistry.Tracks, track => track.FindStage(stageId) != null);
        if (track?.Spawn() is not LevelTrack road) return null;
        var stage = track.FindStage(stageId);
        road.ConfigureRaceStage(stage.StartControlPointIndex, stage.EndControlPointIndex, useFullLoop: false);
        road.DriveReversed = stage.ReversedByDefault;
        return road;
    }

    public static TrackConditions ConditionsOf(Arguments arguments) =>
        new(arguments.Get("time", TrackTimeOfDay.Day), arguments.Get("weather", TrackWeather.Clear));

    public void Show(TrackConditions conditions)
    {
        TrackConditionApplier.Apply(Track, conditions);
        headlight.SetLogicalEnabled(conditions.LightsOn);
        Camera.background = EnvironmentAtmosphereSettings.Active?.fogColor ?? Color.Black;
    }

    public void SwitchOffHeadlight() => headlight.SetLogicalEnabled(false);

    /// <summary>Looks from, or at, a car that stands so many metres into the race.</summary>
    public void MoveTo(float metres, Viewpoint viewpoint)
    {
        float distance = Track.AdvanceRaceDistance(Track.RaceStartDistance, metres);
        var car = RacingLineAnalyzer.SampleWorldPoint(Track, distance, Lane);
        Track.GetPointAtDistance(distance, out _, out var tangent, out _);
        var (offset, pitch, fieldOfView) = viewpoint switch
        {
            Viewpoint.Driver => (new Vector3(0f, 1.14f, 0f), -4f, 80f),
            Viewpoint.Chase => (new Vector3(0f, 2.5f, -6.5f), 16.7f, 95f),
            _ => (new Vector3(0f, 30f, -40f), 28f, 70f),
        };
        headlight.Node.SetPose(car + tangent * 1.8f + Vector3.Up * 0.65f, Turn.Look(tangent) * Turn.AboutRight(2.6f));
        headlight.SnapLit();
        Camera.fieldOfView = fieldOfView;
        Camera.Node.SetPose(car + Turn.Look(tangent) * offset, Turn.Look(tangent) * Turn.AboutRight(pitch));
    }
}
