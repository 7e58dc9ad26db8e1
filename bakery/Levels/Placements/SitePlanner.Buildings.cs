/*
 * Tests what the planner wants to build against the level's buildings. Resolve calls
 * RefusalByBuildings once the neighbours raise no objection, and Connect drops a wire for which
 * RunsThroughBuilding is true.
 */
namespace Vantor.Bakery.Levels;

// Furniture and wires keep clear of what is built.
public sealed partial class SitePlanner
{
    /// <summary>What is this tall would hide a shop's sign, and keeps this far from any house.</summary>
    const float TallFrom = 4f, TallRoom = 4f;

    const float BuildingRoom = 0.7f, WireRoom = 0.25f, LeastStep = 0.1f;

    BuildingSolids Buildings => field ??= new BuildingSolids(data.buildings);

    string RefusalByBuildings(in PlacementSites.Site site, PlacementKind kind)
    {
        if (data.buildings.Count == 0) return null;
        // At least 1 m, also without a model, so that the upper probe below, which starts at a
        // knee of 0.7 + 0.25 = 0.95 m, still runs upwards.
        float height = MathF.Max(ModelCache.Of(kind.draw == PlacementDraw.Prefab ? kind.prefab : kind.model)?.bounds.Max.Y ?? 0f, 1f);
        if (FrontageSpans.InsideAny(site.position.XZ, height > TallFrom ? TallRoom : 0f) >= 0) return "too near a house";
        Vector3 knee = site.position + Vector3.Up * (BuildingRoom + 0.25f);
        // Above the knee the object needs the fixed room; below it, from 0.1 m up, only half its
        // footprint.
        bool blocked = Buildings.Blocks(knee, site.position + Vector3.Up * height, BuildingRoom)
            || Buildings.Blocks(site.position + Vector3.Up * LeastStep, knee, kind.footprint / 2f);
        return blocked ? "in the way of a building" : null;
    }

    bool RunsThroughBuilding(PlacementSites.Span span)
    {
        const int Pieces = 6;
        float sag = Vector3.Distance(span.a, span.b) * style.wireTiers.ElementAtOrDefault(span.tier).sagPerMetre;
        Vector3 At(int step) => WireMesher.Point(span.a, span.b, sag, (float)step / Pieces);
        return Enumerable.Range(0, Pieces).Any(step => Buildings.Blocks(At(step), At(step + 1), WireRoom));
    }
}
