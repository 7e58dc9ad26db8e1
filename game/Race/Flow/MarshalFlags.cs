using Vantor.Story;
using Vantor.Track;

namespace Vantor.Race;

/// <summary>A flag outside every bend under the open sky, in the races that marshals watch.</summary>
public sealed class MarshalFlags : Component
{
    const string Model = "Levels/Furniture/MarshalFlag";

    /// <summary>Metres: its place outside the wall that stops a car, and how far away it is still drawn.</summary>
    const float Beside = 0.1f, Shown = 260f;

    GameManager game;
    Node? flags;

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Plant;
    }

    protected override void OnDisable() => game?.ContentSpawned -= Plant;

    protected override void OnLateFrame()
    {
        if (!flags.IsAlive())
        {
            flags = null;    // it would keep the whole road in memory
            return;
        }
        Vector3 eye = Camera.Main?.Node.Position ?? default;
        foreach (Node flag in flags.Children) flag.Active = Vector3.Distance(eye, flag.Position) < Shown;
    }

    void Plant()
    {
        flags.OrNull()?.Destroy();
        if (MapCareerEvents.Find(StoryRaceContext.Active?.MapEventId) is not { Marshalled: true } || game.Track is not { } road) return;
        flags = new Node(nameof(MarshalFlags), road.Node);
        List<float> roofs = [];
        road.AppendCoveredSpans(roofs, []);
        Template model = Assets.Load<Template>(Model)!;
        foreach (var corner in game.PlayerCar!.Corners)
        {
            // Where a driver looks who comes to the bend.
            float place = (corner.entryDistance + corner.apexDistance) / 2f, raw = road.RawDistance(place), side = -corner.direction;
            if (roofs.Chunk(2).Any(roof => raw >= roof[0] && raw <= roof[1])) continue;
            road.GetPointAtDistance(place, out Vector3 centre, out Vector3 forward, out Vector3 right);
            float lateral = side * (road.GetHalfWidthAtDistance(place, side) + road.BoundaryWallOffset + Beside);
            Vector3 foot = centre + right * lateral + Vector3.Up * road.GetSurfaceRiseAtDistance(place, lateral);
            model.Instantiate(foot, Turn.Look(forward), flags);
        }
    }
}
