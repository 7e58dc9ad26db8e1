/*
 * Lights valley ground away from the road: places of a jittered grid pass IsSettled, are cut to a
 * maximum and become one mesh of lights.
 */
using Vantor.Bakery.Skies;
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

// The lights of hamlets down in the valleys. They are too far away for their houses to be missed by day.
public sealed partial class Planter
{
    const int MostHamletLights = 800;

    public Mesh HamletLights()
    {
        const float Spacing = 17f, HamletSize = 150f, AboveGround = 13f;
        var mix = foliage.defaultMix;
        bool IsSettled(Vector2 point, float draw)
        {
            int index = land.IndexNear(point);
            float belowRoad = g.Sample(land.nearestSample[index]).position.Y - land.heights[index];
            // Where the noise is 0.68 or less nothing is lit; at 0.78 about three places in ten
            // are.
            return land.roadDistance[index] is > 380f and < 1250f && belowRoad > 25f && land.NormalAt(index).Y > 0.8f
                && draw < 3f * (GrovePatch.Smooth(point.X, point.Y, HamletSize, mix.seed + 9) - 0.68f) && !IsAtShore(point);
        }

        // Ordering by the chance's state before Take drops surplus lights all over the land, not
        // just the grid's last rows.
        var lights = Grid(land.Area, Spacing, mix, Tier.Hamlets).Where(place => IsSettled(place.Point, place.Chance.Next01()))
            .OrderBy(place => place.Chance.State).Take(MostHamletLights)
            .Select(place => SkyRecipe.TownLight(place.Point.AtHeight(land.HeightAt(place.Point) + AboveGround), ref place.Chance));
        var mesh = ProceduralStarfield.MeshOf("Hamlets", [.. lights], radius: 0f);
        mesh.RecalculateBounds();
        return mesh;
    }
}
