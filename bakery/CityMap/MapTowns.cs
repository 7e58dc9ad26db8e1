/*
 * Fills each district of the plan with blocks, buildings and lit streets, and hands all geometry
 * and light to MapParts. Build picks and builds the blocks of a district first, because the
 * streets are then laid only along blocks in that set. BuildBlock splits a block into lots and
 * puts a House or a Building on each, depending on whether the district has a height. The Taken
 * field carries occupied ground from one to the next, so what is built earlier limits what comes
 * later.
 */
namespace Vantor.Bakery.CityMap;

/// <summary>Every district lays its own street grid over the flat land that it is nearest to, and builds on the blocks.</summary>
public sealed class MapTowns(MapPlan plan, MapLand land, MapParts parts)
{
    const float Street = 11f;
    const int AvenueEvery = 4;

    /// <summary>
    /// Alpha 0 keeps the walls from glowing by themselves; only their windows shine.
    /// </summary>
    static readonly Color[] Walls =
        [.. new uint[] { 0x8E9BC4, 0x6874A8, 0xA8A8CE, 0x5C8CB8, 0xC4C0C0 }.Select(rgb => Color.FromRgb(rgb, 0f))];
    static readonly Color[] Neon = [.. new uint[] { 0xFF5FA8, 0xFFD64D, 0x7FE8FF, 0xFF8A3C, 0xFFF0D8 }.Select(rgb => Color.FromRgb(rgb))];

    static readonly Color Haze = Color.FromRgb(0x582018);

    /// <summary>
    /// One stream serves houses, blocks and streets alike, so an added or skipped draw changes
    /// everything that is built after it.
    /// </summary>
    Xorshift chance = new(Noise.Hash(plan.seed, 2));

    public void Build()
    {
        foreach (MapPlan.District district in plan.districts) Build(district);
    }

    /// <summary>A gabled house with a lamp before it.</summary>
    public void House(Vector2 place, Vector2 axis)
    {
        Vector3 foot = land.Ground(place, -2f), up = new(0f, chance.Range(7f, 9f), 0f), ridge = up + new Vector3(0f, 4.5f, 0f);
        Vector3 along = (axis * chance.Range(6f, 9f)).AtHeight(0f), across = (axis.Perpendicular * 5f).AtHeight(0f);
        Color roof = Walls[chance.Range(0, Walls.Length)].WithAlpha(0.2f), wall = MapParts.Warm.WithAlpha(0.3f);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            // Both directions flip together, which is a half turn and keeps the corners clockwise.
            // Flipping one alone would mirror the faces and reverse their normals.
            Vector3 a = along * side, c = across * side;
            parts.Face([foot - a - c, foot - a - c + up, foot + a - c + up, foot + a - c], wall, foot.Y, Windows(0.9f));
            parts.Face([foot + a - c, foot + a - c + up, foot + a + ridge, foot + a + c + up, foot + a + c], wall, foot.Y, Windows(0.9f));
            parts.Face([foot - a - c + up, foot - a + ridge, foot + a + ridge, foot + a - c + up], roof, MapParts.Unlit);
        }
        parts.Light(foot + new Vector3(chance.Range(-9f, 9f), 6f, -9f), MapParts.Warm.WithAlpha(0f), 6.5f);
        parts.Pool(place, place, 22f, 0.85f);
        parts.Taken.Approach([foot, foot], 30f, 8f);
    }

    /// <summary>
    /// 1 at the centre, 0 at the radius and negative beyond it.
    /// </summary>
    static float Density(MapPlan.District district, Vector2 place) => 1f - Vector2.Distance(place, district.at) / district.radius;

    // From 0 in the sleeping suburbs to 1 among the towers.
    float Busy(MapPlan.District district, Vector2 place) =>
        Maths.Clamp01(Density(district, place) * (0.3f + district.height / 150f) + (land.Swell(place, 300f) - 0.5f) * 1.2f);

    bool IsFlat(Vector2 place) => land.Shore.At(place) > 8f && land.Height.At(place) < 26f;

    /// <summary>
    /// Starts at a whole window of the 64 in the tile, so that no wall begins in the middle of a
    /// pane.
    /// </summary>
    Vector3 Windows(float shining) => new(chance.Range(0, 64) / 64f, chance.Range(0, 64) / 64f, shining);

    void Build(MapPlan.District district)
    {
        Vector2 axis = Vector2.FromAngle(district.turn);
        Vector2 Place(float x, float z) => district.at + axis * x * district.block.X + axis.Perpendicular * z * district.block.Y;
        // The shorter side of a block sets the count, so the grid covers the radius in both
        // directions.
        int reach = Maths.CeilToInt(district.radius / MathF.Min(district.block.X, district.block.Y)) + 1;
        HashSet<Int2> blocks = [];
        bool Built(int x, int z) => blocks.Contains(new Int2(x, z));
        for (int z = -reach; z < reach; z++)
        {
            for (int x = -reach; x < reach; x++)
            {
                Vector2 middle = Place(x + 0.5f, z + 0.5f);
                float density = Density(district, middle);
                // The swell frays the edge: at 0.4 the limit is the radius itself, at 0.8 the town
                // ends a fifth of the radius earlier.
                if (density < land.Swell(middle, 190f) * 0.5f - 0.2f || !IsFlat(middle)) continue;
                // Radius times density is the metres left to a district's edge, and the deepest
                // claim wins: 300 from the centre of a 500 radius (200 left) beats 50 from the
                // centre of a 200 radius (150 left).
                if (plan.districts.Any(other => other.radius * Density(other, middle) > district.radius * density)) continue;
                // Added even if BuildBlock leaves it empty, so parks get streets around them too.
                blocks.Add(new Int2(x, z));
                BuildBlock(district, middle, axis, density);
            }
        }
        if (district.height > 200f) parts.Light(district.at.AtHeight(20f), Haze.WithAlpha(0f), district.radius * 0.8f);
        for (int line = -reach; line <= reach; line++)
        {
            bool avenue = line % AvenueEvery == 0;
            // Villages get only every fourth line.
            if (!avenue && district.height == 0f) continue;
            // Block (x, z) lies between lines z and z + 1, so a street borders the blocks at line
            // and line - 1.
            LayStreet(reach, avenue, district, step => Built(step, line) || Built(step, line - 1), step => Place(step, line));
            LayStreet(reach, avenue, district, step => Built(line, step) || Built(line - 1, step), step => Place(line, step));
        }
    }

    // Avenues may cross narrow water; streets end at the quay.
    void LayStreet(int reach, bool avenue, MapPlan.District district, Func<int, bool> bordersBlock, Func<int, Vector2> corner)
    {
        List<Vector3> run = [];
        float strength = avenue && district.height > 0f ? 1f : 0.4f;
        bool OnLand(int step) => land.Shore.At(corner(step)) > 0f;
        // Only one corner in a row may stand in water, since both its neighbours must be on land.
        bool Reaches(int step) => OnLand(step) || (avenue && land.Shore.At(corner(step)) > -30f && OnLand(step - 1) && OnLand(step + 1));
        // The last step has no block beside it, as blocks end at reach - 1. It therefore always
        // takes the branch that draws and clears the open run.
        for (int step = -reach; step <= reach; step++)
        {
            Vector2 from = corner(step), to = corner(step + 1);
            if (bordersBlock(step) && Reaches(step) && Reaches(step + 1))
            {
                if (run.Count == 0) run.Add(land.Ground(from, 0.5f));
                run.Add(land.Ground(to, 0.5f));
                float busy = Busy(district, from);
                // Ranges from about 0.16 on a sleeping side street to 1.4 on a busy avenue.
                parts.Pool(from, to, avenue ? 40f : 30f, (0.22f + 0.78f * strength) * (0.3f + busy * 1.1f));
                Color lamp = chance.Next01() < 0.22f ? MapParts.Cold : avenue ? MapParts.Warm : MapParts.Sodium;
                Vector3 head = land.Ground(Vector2.Lerp(from, to, chance.Next01()), 12f);
                parts.Light(head, (lamp * (0.5f + 0.5f * MathF.Max(strength, busy))).WithAlpha(0f), 3f + 5f * strength + 3f * busy);
            }
            else if (run.Count > 0)
            {
                Vector3[] points = [.. MapCurves.Thinned(run, 1.5f, 200f).Select(index => run[index])];
                float shine = strength * (0.65f + 0.35f * Busy(district, points[points.Length / 2].XZ));
                parts.Line(points, MapParts.LineKind.Street, 1f + 3.4f * strength, MapParts.Sodium.WithAlpha(shine));
                run.Clear();
            }
        }
    }

    void BuildBlock(MapPlan.District district, Vector2 middle, Vector2 axis, float density)
    {
        Vector2 room = district.block - new Vector2(Street);
        // The cube makes tall towers rare: where the ramp is full, a draw of 0.7 gives only 0.34
        // of the district's height, and 0.35 gives 0.04.
        float tall = district.height * Maths.SmoothRamp(0.3f, 0.95f, density) * MathF.Pow(chance.Range(0.35f, 1f), 3f);
        if (district.height > 0f && tall < 25f && land.Swell(middle, 170f) > 0.68f) return;    // a park
        if (tall > 80f) room *= 0.85f;
        // A tower has the block to itself, lower city blocks hold two buildings, villages four
        // houses.
        Int2 lots = tall > 40f ? new(1, 1) : district.height > 0f ? new(2, 1) : new(2, 2);
        Vector2 lot = room / lots;
        bool built = false;
        for (int i = 0; i < lots.X * lots.Y; i++)
        {
            Vector2 offset = (new Vector2(i % lots.X, i / lots.X) + new Vector2(0.5f)) * lot - room / 2f;
            Vector2 size = lot * new Vector2(chance.Range(0.68f, 0.94f), chance.Range(0.6f, 0.94f));
            offset += (lot - size) * new Vector2(chance.NextSigned(), chance.NextSigned()) / 2f;
            Vector2 place = middle + axis * offset.X + axis.Perpendicular * offset.Y;
            // Needs slightly more than half the shorter side free around the middle: a plan of 20
            // by 30 metres needs 11.
            if (MathF.Min(parts.Taken.At(place), land.Shore.At(place)) < MathF.Min(size.X, size.Y) * 0.55f) continue;
            // In a city each lot is certain to be built from density 0.15 on; a village stays
            // sparse, with 0.6 at density 0.5.
            if (chance.Next01() > (district.height > 0f ? 0.7f + density * 2f : 0.1f + density)) continue;
            if (district.height == 0f) House(place, chance.Next01() < 0.5f ? axis : axis.Perpendicular);
            else Building(land.Ground(place, -2f), axis, size.AtHeight(chance.Range(9f, 19f) + tall), Busy(district, place));
            built = true;
        }
        // Marked only after the loop, or the first building would keep its neighbour off the same
        // block. Houses mark their own ground instead.
        if (district.height > 0f && built)
            parts.Taken.Approach([middle.AtHeight(0f), middle.AtHeight(0f)], district.block.X, room.Y / 2f);
    }

    void Building(Vector3 foot, Vector2 axis, Vector3 size, float busy)
    {
        Color colour = Walls[chance.Range(0, Walls.Length)], neon = Neon[chance.Range(0, Neon.Length)];
        float shining = chance.Range(0.05f, 0.6f) + busy * 0.75f;
        Vector3 top = foot + new Vector3(0f, size.Y, 0f);
        parts.Box(foot, axis, size, colour, foot.Y, Windows(shining));
        if (size.Y > 22f && chance.Next01() < 0.3f * busy) parts.Light(top + new Vector3(0f, 2f, -6f), neon.WithAlpha(0f), 12f);
        if (size.Y < 70f) return;

        // A tower steps back once, wears a lit crown and warns aircraft.
        Vector3 upper = size * new Vector3(0.68f, chance.Range(0.08f, 0.3f), 0.68f);
        // The ground stays that of the foot, not of the setback, because Face stores each corner's
        // height above the street.
        parts.Box(top, axis, upper, colour, foot.Y, Windows(shining));
        // The band is 6 percent wider than the upper part, so that it stands out from the walls
        // instead of vanishing inside them.
        if (chance.Next01() < 0.8f) parts.Box(top + new Vector3(0f, upper.Y - 8f, 0f), axis, (upper * 1.06f).WithY(6.5f), neon, foot.Y);
        // The phase starts at 0.01 because 0 would mean a steady light; random phases keep the
        // beacons from blinking together.
        parts.Light(top + new Vector3(0f, upper.Y + 6f, 0f), MapParts.Beacon.WithAlpha(0f), 6f, chance.Range(0.01f, 1f));
    }
}
