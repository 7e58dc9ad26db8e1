/*
 * Roots the plants that buildings ask for and turns them into tree placements, sector by sector.
 * The rooting is done once for the whole level, on first use, and grouped by the sector of each
 * plant's nearest road sample. Every sector then reads its own group and picks models from the mix
 * at that place.
 */
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

// Painted plants on the crags and terraces of buildings.
public sealed partial class Planter
{
    const float BuildingTreeScale = 0.7f, BuildingBushScale = 1.4f;

    /// <summary>
    /// Reads the land's heights on first use, so they must be final by then.
    /// </summary>
    readonly Lazy<ILookup<int, (Vector3 Foot, Vector2 Slope, bool IsTree, Verge Verge)>> buildingPlants = new(() => Root(roadside, land));

    /// <summary>Each plant comes down onto its building or the ground; one that finds neither near is left out.</summary>
    static ILookup<int, (Vector3, Vector2, bool, Verge)> Root(Roadside roadside, LandGrid land)
    {
        const float Above = 1.5f, Below = 5f, Sink = 0.3f;
        var (buildings, g) = (roadside.Layout.Data.buildings, roadside.Layout.Geometry);
        var beds = BuildingPoints.Beds(buildings);
        List<(Vector3, Vector2, bool, Verge Verge)> rooted = [];
        foreach (var (place, isTree) in BuildingPoints.Plants(buildings))
        {
            if (roadside.Under(place.XZ, out float ground) == Roadside.Surface.None) ground = land.FootAt(place.XZ);
            var slope = Vector2.Zero;
            // For a plant at height 10 the ray runs from 11.5 down to 5; a hit after 2 m puts it
            // at 9.5, if that is above the ground. The slope is the rise per metre along X and Z.
            if (beds.Raycast(place + Vector3.Up * Above, Vector3.Down, Above + Below, out var hit, Faces.Both)
                && place.Y + Above - hit.Distance > ground)
                (ground, slope) = (place.Y + Above - hit.Distance, -hit.Normal.XZ / hit.Normal.Y);
            var verge = roadside.From(g.NearestSample(place.XZ), place.XZ);
            if (Math.Abs(ground - place.Y) < Below && verge.Edge > Above) rooted.Add((place.WithY(ground - Sink), slope, isTree, verge));
        }
        return rooted.ToLookup(plant => roadside.SectorOf(plant.Verge.Sample));
    }

    IEnumerable<(TreeField.Placement?, float)> OnBuildings(int sector)
    {
        foreach (var (foot, slope, isTree, verge) in buildingPlants.Value[sector])
        {
            var mix = roadside.Mix(verge);
            // Seeded by the foot's place, not by loop order. The draws below share this one
            // sequence, so reordering them changes the plants.
            var chance = ChanceAt((int)foot.X, (int)foot.Z, mix, Tier.Bushes);

            // Only the first bush: later ones may be boulders, which would hang on a wall.
            if ((isTree ? PlantChoice.ByWeight(mix.trees, chance.Next01()) : mix.bigBushes.FirstOrDefault()) is not { } plant) continue;
            int variant = choice.Tree(plant, ref chance);
            // Trees come out at 0.595 to 0.805, bushes at 1.19 to 1.61.
            float scale = chance.Range(0.85f, 1.15f) * (isTree ? BuildingTreeScale : BuildingBushScale);
            var placed = new TreeField.Placement { position = foot, variant = variant, scale = scale, yawDegrees = chance.Range(0f, 360f) };
            yield return (isTree ? placed : Lean(placed, slope), verge.Edge);
        }
    }
}
