using Vantor.AI;
using Vantor.Audio;
using Vantor.Race;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Cutscenes;

/// <summary>The loaded race as a scene's world. It borrows the race's cars and puts them back; its extras are its own.</summary>
public sealed partial class RaceCutsceneWorld : ICutsceneWorld
{
    public const string MarkSite = "@mark";

    const int ActorCount = 9;
    const float MinimumHandoffSpeed = 0.5f;
    const float BeatenRivalAlong = -6f, BeatenRivalLateral = 2.2f;

    /// <summary>A car and the place on the road from which its "along" counts.</summary>
    readonly record struct Slot(CarController_V2 Car, float Grid, float Lateral);

    readonly RaceTrack track;
    readonly CarController_V2 player;
    readonly List<Slot> rivals = [];
    float playerGrid, playerLateral;
    float handoffDistance, handoffLateral, handoffSpeed;
    bool finishMode, keepField, rollingHandoff, hasHandoff, ended;

    /// <summary>The field on its starting grid.</summary>
    public RaceCutsceneWorld(RaceTrack track, CarController_V2 player, CutsceneDefinition? scene = null)
    {
        (this.track, this.player) = (track, player);
        playerGrid = Road?.RaceStartDistance ?? 0f;
        foreach (var entrant in Entrants)
        {
            if (entrant.IsPlayer) (playerGrid, playerLateral) = (entrant.GridDistance, entrant.GridLateral);
            else rivals.Add(new Slot(entrant.Car, entrant.GridDistance, entrant.GridLateral));
        }
        rollingHandoff = scene is { RollingHandoff: true };
        SpawnExtras(scene);
    }

    public RaceTrack? Road => track.OrNull();

    static IEnumerable<Entrant> Entrants => RaceSession.Instance.OrNull()?.Entrants.Where(entrant => entrant.Car.IsAlive()) ?? [];

    /// <summary>The field, stopped, with the mark where the player's car stands.</summary>
    public static RaceCutsceneWorld AtCar(RaceTrack track, CarController_V2 player, CutsceneDefinition scene)
    {
        var world = new RaceCutsceneWorld(track, player);

        // A chase's caught rivals have left the field, but are still on the road and would drive through the scene.
        var chased = new List<(BotDriver Bot, bool Caught)>();
        if (ChaseSessionDirector.Instance.OrNull() is { IsChaseConfig: true } chase) chase.CollectStageRivals(chased);
        var cast = world.rivals.Select(slot => slot.Car).Union(chased.Select(rival => rival.Bot.OrNull()?.Car));
        world.StopAround(player, [.. cast.Where(car => car.IsAlive())!], scene);
        return world;
    }

    /// <summary>The mark is where one rival stands, and the cars stay where the scene leaves them.</summary>
    public static RaceCutsceneWorld AtRival(RaceTrack track, CarController_V2 player, CarController_V2 rival, CutsceneDefinition scene)
    {
        var world = new RaceCutsceneWorld(track, player) { keepField = true };
        world.StopAround(rival, rival.IsAlive() ? [rival] : [], scene);
        return world;
    }

    /// <summary>Where and how fast the scene left the player's car, if the race is to take it over rolling.</summary>
    public bool TryGetHandoff(out float distance, out float lateral, out float speed)
    {
        bool rolls = rollingHandoff && hasHandoff && handoffSpeed >= MinimumHandoffSpeed && Road != null && !finishMode;
        (distance, lateral, speed) = rolls ? (handoffDistance, handoffLateral, handoffSpeed) : default;
        return rolls;
    }

    public void RecordHandoff(float distance, float lateral, float speed)
    {
        handoffDistance = distance;
        handoffLateral = lateral;
        handoffSpeed = Math.Max(speed, 0f);
        hasHandoff = true;
    }

    public bool TryRoadFrame(float along, out Vector3 point, out Vector3 tangent, out Vector3 right, out float halfWidth)
    {
        point = default;
        tangent = default;
        right = default;
        halfWidth = 0f;
        if (Road == null) return false;
        float distance = track.AdvanceRaceDistance(playerGrid, along);
        halfWidth = track.GetHalfWidthAtDistance(distance, 1f);
        return track.GetPointAtDistance(distance, out point, out tangent, out right);
    }

    public bool TrySitePose(string site, Vector2 spot, float heading, out Vector3 point, out Vector3 forward)
    {
        if (site != MarkSite) return CutscenePoseRules.TrySitePose(Road?.FindSite(site), spot, heading, out point, out forward);
        var pose = RoadPose(playerGrid, spot.Y, spot.X, heading);
        (point, forward) = (pose?.Point ?? default, CutscenePoseRules.Flat(pose?.Forward ?? default));
        return pose != null;
    }

    public void End()
    {
        if (ended) return;
        ended = true;
        Array.Clear(poses);
        Array.Clear(heldThrottle);
        DestroyExtras();
        if (Road == null || keepField) return;

        if (!TryGetHandoff(out float distance, out float lateral, out _))
            (distance, lateral) = (playerGrid, finishMode ? 0f : playerLateral);
        player.OrNull()?.TeleportToDistance(distance, 0f, lateral);
        foreach (var (car, grid, gridLateral) in rivals)
        {
            if (finishMode) car.OrNull()?.TeleportToDistance(track.AdvanceRaceDistance(grid, BeatenRivalAlong), 0f, BeatenRivalLateral);
            else car.OrNull()?.TeleportToDistance(grid, 0f, gridLateral);
        }
        if (!finishMode) StartEngines();
    }

    // A skip may come between the step that stops an engine and the one that starts it again.
    void StartEngines()
    {
        foreach (var car in rivals.Select(slot => slot.Car).Append(player))
            car.OrNull()?.Node.FindInChildren<ProceduralEngineAudio>()?.Enabled = true;
    }

    void StopAround(CarController_V2 mark, CarController_V2[] cast, CutsceneDefinition scene)
    {
        finishMode = true;
        if (mark.IsAlive()) playerGrid = mark.RoadDistance;
        player.OrNull()?.SetFrozen(true);
        rivals.Clear();
        foreach (var car in cast)
        {
            car.Node.Get<BotDriver>()?.SetRaceActive(false);
            car.SetFrozen(true);
            rivals.Add(new Slot(car, playerGrid, 0f));
        }
        SpawnExtras(scene);
    }
}
