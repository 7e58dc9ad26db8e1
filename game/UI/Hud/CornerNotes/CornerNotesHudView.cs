/*
 * Connects the running game to the corner catalogue, the scheduler and the cards. Bind comes
 * first, and Tick then runs once per frame: it finds the player's car and road, rebuilds the
 * catalogue when they change, advances the scheduler in fixed steps and hands the resulting model
 * to the presentation. The scheduler runs on game time and the fades on unscaled time, so cards
 * can still fade while the game clock stands. Rebind forgets road and car, which forces a fresh
 * build.
 */
using Vantor.Race;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>Calls out the next corner on a large card, and the one after it on a small one.</summary>
public sealed partial class CornerNotesHudView : Component
{
    const int MostStepsAFrame = 8;

    RaceTrack? boundRoad;
    CarController_V2? boundCar;
    /// <summary>
    /// Raised with each build and passed on as both route and vehicle key, so a rebuilt catalogue
    /// always makes the scheduler reset.
    /// </summary>
    int bindGeneration, geometryRevision;
    uint teleportRevision;
    float tickAccumulator;

    public static CornerNotesHudView? Active { get => field.OrNull(); private set; }

    public CornerNoteCatalog Catalog { get; } = new();
    public CornerNoteScheduler Scheduler { get; } = new();
    public CornerNoteViewModel Model { get; private set; }
    public CornerNoteSuppression Suppression => Model.Suppression;

    public void Bind()
    {
        // Removing the handler first keeps a single subscription when Bind is called twice.
        CornerNoteSettings.Changed -= ApplySettings;
        CornerNoteSettings.Changed += ApplySettings;
        ApplySettings();
        HideImmediate();
        Active = this;
    }

    public void Unbind()
    {
        // Another view may have become active since, and it must keep its place.
        if (Active == this) Active = null;
        CornerNoteSettings.Changed -= ApplySettings;
        Catalog.Clear();
        Rebind();
    }

    /// <summary>The next tick measures the road again.</summary>
    public void Rebind()
    {
        (boundRoad, boundCar) = (null, null);
        Scheduler.Reset();
        HideImmediate();
    }

    public void ApplySettings() => Node.LocalScale = new Vector3(CornerNoteSettings.Scale);

    public void Tick()
    {
        // With the notes off, the binding is not resolved, so no catalogue is built.
        CornerNoteSuppression obstacle =
            CornerNoteSettings.Visibility == CornerNoteVisibility.Off ? CornerNoteSuppression.Disabled : ResolveBinding();
        if (obstacle == CornerNoteSuppression.None) StepScheduler();
        else Scheduler.Suppress(obstacle);
        Model = Scheduler.Model;
        passedNote.Fade(Time.UnscaledFrame / CornerNoteSettings.ExitFadeSeconds);
        if (Model.Shown) Present(Time.UnscaledFrame);
        else FadeOut(Time.UnscaledFrame);
    }

    /// <summary>
    /// The event is static and would otherwise keep calling a destroyed view.
    /// </summary>
    protected override void OnDestroy() => CornerNoteSettings.Changed -= ApplySettings;

    /// <returns>What is missing, if anything.</returns>
    CornerNoteSuppression ResolveBinding()
    {
        if (GameManager.Instance is not { PlayerCar: { } car } game) return CornerNoteSuppression.NoPlayer;
        if (game.Track is not { } road) return CornerNoteSuppression.NoRoute;
        if (game.Corners is not { Count: > 0 } corners) return CornerNoteSuppression.NoCorners;
        // Taken on every tick, so new corners or another speed profile on the same road are
        // noticed without a call to Rebind.
        int signature = CornerNoteCatalog.SignatureOf(road, corners, car.AdaptiveTrackSpeedProfile);
        if (road != boundRoad || car != boundCar || signature != geometryRevision)
        {
            (boundRoad, boundCar, geometryRevision) = (road, car, signature);
            Catalog.Build(road, corners, car.AdaptiveTrackSpeedProfile, ++bindGeneration, signature);
            Scheduler.Attach(Catalog, road);
        }
        return Catalog.Valid ? CornerNoteSuppression.None : CornerNoteSuppression.NoCorners;
    }

    void StepScheduler()
    {
        // Whoever is put back in a lesson reads its card while the clock stands, and the corner of the lost try is no longer ahead.
        if (boundCar!.TeleportRevision != teleportRevision) Scheduler.Reset();
        teleportRevision = boundCar.TeleportRevision;

        tickAccumulator += Time.Frame;
        // A step that is due as the clock stops waits, so that the cards stand as they are until it goes on.
        if (Time.Scale <= 0.0001f) return;
        // A frame of 0.12 s runs two steps and carries 0.02 s over. After the eighth step the rest
        // is thrown away, so a long hitch costs at most 0.4 s of simulated time and the loop ends.
        for (int step = 1; tickAccumulator >= CornerNoteSettings.LogicStep; step++)
        {
            tickAccumulator = step < MostStepsAFrame ? tickAccumulator - CornerNoteSettings.LogicStep : 0f;
            Scheduler.Tick(BuildSnapshot(GameManager.Instance), CornerNoteSettings.LogicStep);
        }
    }

    /// <summary>
    /// Needs a bound car and road, which ResolveBinding has ensured by the time the steps run. The
    /// distance left goes to the end of the judged section if there is one, then to the finish of a
    /// run that is not endless, and is otherwise infinite, so that no corner is cut off.
    /// </summary>
    CornerNoteSnapshot BuildSnapshot(GameManager game) => new(bindGeneration, geometryRevision, bindGeneration, boundCar!.TeleportRevision)
    {
        WrappedProgressM = boundCar.RoadDistance,
        RouteSpeedMps = boundCar.RoadPlaneVelocity.X,
        PhysicalSpeedMps = boundCar.ActualSpeed,
        MetresLeft = DriftBattlePrototypeController.Instance is { CurrentSection: { } stretch }
            ? boundRoad!.SignedDistanceDelta(boundCar.RoadDistance, stretch.judgedEnd)
            : FinishLineTrigger.Instance is { Endless: false } run ? run.RemainingDistance : float.PositiveInfinity,
        ProgressValid = boundCar.HasRoadSample,
        Suppression = game.CurrentState == GameState.Finished ? CornerNoteSuppression.Finished
            : GameManager.IsCutscenePlaying || game.IntroCinematicActive || game.CountdownActive ? CornerNoteSuppression.ModeTransition
            : CornerNoteSuppression.None,
    };
}
