/*
 * Holds the built tracks and stages and runs the map from entry to exit. Enter clears the last
 * choice, picks the mountain to show and starts waiting reveals. Tick then either plays the reveal
 * or moves the camera and what depends on it. RefreshProgress renews the open state while the map
 * is the current one, and OnDisable takes back the shader globals. Enter, Tick and RefreshProgress
 * do nothing before IsBuilt.
 */
using Vantor.Story;

namespace Vantor.CityMap;

/// <summary>
/// The 3D side of the career's map: which roads are open, what is chosen, and where the camera looks. The screen drives it.
/// </summary>
public sealed partial class VuviriCityMapPresenter : Component
{
    public const string GarageLocationId = "zaruza-garage";

    const string BakeResourcePath = "VuviriCity/VuviriCityMapBake", HomeStageId = "vuzezad-s1";
    const float StageFlySeconds = 0.24f, TrackFlySeconds = 0.3f, MountainFlySeconds = 0.55f;
    const float StageFitMargin = 1.5f, TrackFitMargin = 1.35f;

    static VuviriCityMapPresenter? current;
    /// <summary>
    /// Static, so it outlasts the presenter and lets FirstTrackToShow return to the same mountain.
    /// </summary>
    static string? lastTrackId;

    [Authored] VuviriCityMapCamera cameraRig;
    [Authored] Node content;
    [Authored(Optional = true)] VuviriCityMapBake bake;

    MapStage[] stages = [];
    MapTrack[] tracks = [];
    MapTrack focused;

    /// <summary>
    /// Statics would survive a reset of the game loop. The static constructor runs once, so this is
    /// subscribed once.
    /// </summary>
    static VuviriCityMapPresenter() => GameLoop.Resetting += () => (current, lastTrackId) = (null, null);

    /// <summary>After every change of mountain, stage, place or reveal.</summary>
    public event Action SelectionChanged;

    public VuviriCityMapBake Bake => bake ??= Assets.Load<VuviriCityMapBake>(BakeResourcePath)!;
    public bool IsBuilt { get; private set; }
    public VuviriCityMapCamera CameraRig => cameraRig;
    public Node Content => content;
    public int FocusedTrack => focused?.Index ?? -1;
    public int TrackCount => tracks.Length;

    MapTrack? Home => TrackNamed(MapCareerEvents.VuzezadId);

    public int TrackIndexOf(string trackId) => TrackNamed(trackId)?.Index ?? -1;

    public int StageIndexFor(string trackId, string stageId) => StageNamed(trackId, stageId)?.Index ?? -1;

    public int StageForPin(int pin) => StageOf(pin)?.Index ?? -1;

    public VuviriStageBake? StageAt(int index) => stages.ElementAtOrDefault(index)?.Bake;

    public VuviriTrackBake? TrackAt(int index) => tracks.ElementAtOrDefault(index)?.Bake;

    /// <summary>
    /// Needs a valid index, as does IsTrackOpen; TrackAt and StageAt answer null instead.
    /// </summary>
    public string TrackName(int track) => tracks[track].Definition?.ShortName ?? tracks[track].Bake.displayName;

    public bool IsTrackOpen(int track) => tracks[track].Open;

    public bool TryLocation(string? id, [NotNullWhen(true)] out VuviriLocationBake? location)
    {
        location = null;
        // An unbuilt map has no places, so the answer is false. If two share an id, the later one
        // wins.
        foreach (VuviriLocationBake known in IsBuilt ? bake.locations : [])
            if (known.id == id) location = known;
        return location != null;
    }

    /// <summary>Where a point of the map is drawn, in pixels. Its depth is negative behind the camera and beyond the horizon.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        Vector3 world = point + Node.Position;
        Node eye = cameraRig.Camera.Node;
        Vector3 screen = cameraRig.Camera.WorldToScreen(MapHorizon.Rolled(eye, world));
        // The horizon test takes the point before it is rolled. Callers need only check that Z is
        // above zero.
        return MapHorizon.IsBeyond(eye, world) ? screen.WithZ(-1f) : screen;
    }

    public void Enter()
    {
        if (!IsBuilt) return;
        current = this;
        ShowHour(StoryHour.Conditions);
        MapPinClearBeat.EnsureDetected();
        // Leaves an empty open route, and the zero blend lets ApplyRoads make it the lit one, so
        // no light of the last visit remains.
        DropSelection();
        SetSelectionBlend(0f, 0f);
        ClearReveal();
        pendingRegions.Clear();
        // Must come before FirstTrackToShow, which asks whether tracks are open.
        RefreshOpenState();
        Focus(FirstTrackToShow());
        BuildLightMask();
        Shader.Globals.Set(JunctionId, Vector4.Zero);
        SnapToRegion();
        BeginPendingReveals();
        ApplyRegionShading();
        ApplyVisuals();
    }

    public void Tick(float dt)
    {
        if (!IsBuilt) return;
        if (IsRevealing)
        {
            // While a reveal runs, the camera tick, the panning and the hint below all wait.
            TickReveal(dt);
            return;
        }
        if (!Maths.Approximately(cameraRig.Aspect, selectedAspect)) FrameAgain();
        // The camera moves before the gates are stood, because their roll is reckoned from the
        // eye.
        cameraRig.Tick(dt);
        crossing &= cameraRig.Flight > Arrived;
        FollowPannedTrack();
        StandGates();
        FadeHint(dt);
    }

    public void RefreshProgress()
    {
        if (!IsBuilt || current != this) return;
        // A running reveal keeps the open state it began with; only shading and visuals are
        // renewed.
        if (!IsRevealing)
        {
            RefreshOpenState();
            Focus(focused);
            BuildLightMask();
            BeginPendingReveals();
        }
        ApplyRegionShading();
        ApplyVisuals();
    }

    protected override void OnDisable()
    {
        // Another presenter may have entered since, and its claim must stay.
        if (current == this) current = null;
        ClearReveal();
        hintBlend = 0f;
        if (IsBuilt) SetSelectionBlend(0f, 0f);
        // Shader globals outlive this component, so they are zeroed here.
        Shader.Globals.Set(RegionId, Vector4.Zero);
        Shader.Globals.Set(GatesId, 0f);
        lightMask.Release();
    }

    /// <summary>
    /// Prefers the last mountain, then that of the next story event, each only if open, then home.
    /// Without a home there must be at least one track.
    /// </summary>
    MapTrack FirstTrackToShow()
    {
        if (TrackNamed(lastTrackId) is { Open: true } last) return last;
        if (MapCareerEvents.NextStory is { } next && TrackNamed(MapPins.TrackIdOf(next)) is { Open: true } story) return story;
        return Home ?? tracks[0];
    }

    MapTrack? TrackNamed(string? trackId)
    {
        foreach (MapTrack track in tracks)
            if (track.Bake.trackId == trackId) return track;
        return null;
    }

    MapStage? StageNamed(string? trackId, string? stageId) => TrackNamed(trackId)?.Stage(stageId);

    MapStage? StageOf(int pin)
    {
        // A pin with an event answers by its definition alone, even if that gives null. Only the
        // others fall back to their opening race and then to the home stage.
        if (MapPins.EventAt(pin) is { } definition) return StageNamed(MapPins.TrackIdOf(definition), definition.StageId);
        MissionStage? race = MapPins.OpeningRace(pin);
        return StageNamed(race?.Track?.Id, race?.TrackStageId) ?? Home?.Stage(HomeStageId);
    }
}
