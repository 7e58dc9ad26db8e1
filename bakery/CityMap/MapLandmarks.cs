/*
 * Puts the landmarks and the garage together from boxes, lines, lights, faces and pools of light,
 * all added to one shared MapParts. Build goes through the plan's landmarks and picks a method by
 * kind; Garage is called on its own and also returns the sign as a separate mesh. The tower and
 * the wheel stand on the land's height, so the land must be complete before. They and the garage
 * also mark their ground in parts.Taken, which keeps a distance to occupied places.
 */
namespace Vantor.Bakery.CityMap;

/// <summary>The few things by which the city is known, and the garage.</summary>
public sealed class MapLandmarks(MapPlan plan, MapLand land, MapParts parts)
{
    static readonly Color Vermilion = Color.FromRgb(0xFF6A2C), Ivory = Color.FromRgb(0xFFF0D8), Pink = Color.FromRgb(0xFF5FA8);

    public void Build()
    {
        foreach (MapPlan.Landmark landmark in plan.landmarks)
        {
            // Kinds not named here are built as ships, so a new kind needs its own line.
            Action<MapPlan.Landmark> build = landmark.kind switch
            {
                MapPlan.LandmarkKind.Tower => Tower,
                MapPlan.LandmarkKind.Wheel => Wheel,
                MapPlan.LandmarkKind.Bridge => Bridge,
                _ => Ship,
            };
            build(landmark);
        }
    }

    /// <summary>Adds the level's own garage to the props, without its forecourt. Returns its name, enlarged and set on the roof.</summary>
    public Mesh Garage(Template model, Vector3 foot, Vector3 facing)
    {
        const float Taller = 1.35f, SignScale = 3.4f, SignHeight = 13.5f, Eaves = 7f, Paving = 0.4f;
        Color neonColour = Color.FromRgb(0xFF9A30), signColour = Color.FromRgb(0xFFE9B0), boardColour = Color.FromRgb(0x0A1830);
        // A second set of parts, so that the sign becomes a mesh of its own and does not end up in
        // the shared props.
        var sign = new MapParts(plan);
        // The order matters: the house is stretched upright first, then turned, then moved to its
        // foot.
        var place = Matrix4x4.CreateScale(new Vector3(1f, Taller, 1f) * plan.garageScale)
            * Matrix4x4.CreateFromQuaternion(Turn.Look(facing)) * Matrix4x4.CreateTranslation(foot);
        Vector3[] Placed(IEnumerable<Vector3> corners) => [.. corners.Select(corner => Vector3.Transform(corner, place))];
        List<Vector3[]> letters = [];
        foreach (MeshRenderer renderer in model.Root.FindAllInChildren<MeshRenderer>())
        {
            // These stay in the model's own space. Eaves, Paving and SignHeight are measured
            // there, before the house is stretched.
            Vector3[] points = [.. renderer.Mesh.ReadPositions().Select(point => Vector3.Transform(point, renderer.Node.LocalToWorld))];
            Vector4[] colours = renderer.Mesh.Read(VertexChannel.Color);
            foreach (var (part, material) in renderer.Materials.Index())
            {
                foreach (int[] corners in renderer.Mesh.ReadIndices(part).Chunk(3))
                {
                    Vector3[] face = [.. corners.Select(corner => points[corner])];
                    // Not normalized, because its length is twice the triangle's area; the test
                    // below uses it to drop slivers under 0.15.
                    Vector3 normal = Vector3.Cross(face[1] - face[0], face[2] - face[0]);
                    Color colour = colours[corners[0]];
                    bool neon = colour.WithAlpha(1f).Approximately(neonColour);
                    // The glow later replaces the colour's alpha: 1 for neon, 0.55 for faces that
                    // look up and 0.7 for walls.
                    float glow = neon ? 1f : normal.Normalized().Y > 0.5f ? 0.55f : 0.7f, top = face.Max(corner => corner.Y);
                    // Neon below the eaves is the name, kept aside for the roof; neon higher up
                    // stays on the house. Faces that do not rise above Paving are left out, which
                    // removes the forecourt.
                    if (neon && top < Eaves) letters.Add(face);
                    else if (normal.Length() > 0.3f && top > Paving && material.Name == "Building")
                        parts.Face(Placed(face), colour.WithAlpha(glow), 0f);
                }
            }
        }
        var name = Bounds.Around([.. letters.SelectMany(face => face)]);
        // The name keeps its place along the front and only changes its height.
        Vector3 middle = name.Center, raised = middle.WithY(SignHeight);

        // The house stands askew, but its name looks at the camera and leans back for it.
        Matrix4x4 onRoof = Matrix4x4.CreateScale(SignScale * plan.garageScale)
            * Matrix4x4.CreateFromQuaternion(Turn.Euler(-35f, 180f, 0f)) * Matrix4x4.CreateTranslation(Vector3.Transform(raised, place));
        // The board stands out half a unit past the name at the sides and 0.35 above and below.
        Vector3 half = name.Size / 2f + new Vector3(0.5f, 0.35f, 0f);
        // The extra 0.1 sets the board clear of the letters, which end at half.Z, so that the two
        // do not share a plane.
        Vector3 Corner(float x, float y) => Vector3.Transform(new Vector3(x * half.X, y * half.Y, -half.Z - 0.1f), onRoof);
        sign.Face([Corner(-1f, -1f), Corner(1f, -1f), Corner(1f, 1f), Corner(-1f, 1f)], boardColour, 0f);
        // Subtracting the middle makes the letters turn and grow about their own centre, as the
        // board does.
        foreach (Vector3[] face in letters)
            sign.Face([.. face.Select(corner => Vector3.Transform(corner - middle, onRoof))], signColour, 0f);
        parts.Light(Vector3.Transform(raised, place), (signColour * 0.55f).WithAlpha(0f), plan.garageScale * 12f);
        // The values fall to -34 along the middle of the yard; 50 m from that line they are 16.
        parts.Taken.Approach([foot, foot + facing * 20f], 80f, 34f);
        parts.Pool((foot + facing * 20f).XZ, (foot + facing * 32f).XZ, 58f, 1.7f);
        return sign.Finish(sign.Props, "GarageSign");
    }

    // Floodlit lattice in bands of red and white, narrowing on a curve.
    void Tower(MapPlan.Landmark tower)
    {
        const int Bands = 7;
        Vector3 foot = land.Ground(tower.at);
        Vector2 axis = Vector2.FromAngle(45f);
        // From 18% of the height at the foot to 1% at the top: a tower of 300 m narrows from 54 m
        // to 3 m, quickly at first.
        float Width(float band) => tower.height * (0.01f + 0.17f * MathF.Pow(1f - band / Bands, 2.6f));
        for (int band = 0; band < Bands; band++)
        {
            Vector3 at = foot + new Vector3(0f, tower.height * band / Bands, 0f);
            Vector3 size = new(Width(band), tower.height / Bands, Width(band));
            // The taper is the next band's width over this one's, so each band ends exactly as
            // wide as the next begins.
            parts.Box(at, axis, size, band % 2 == 0 ? Vermilion : MapParts.Warm, foot.Y, taper: Width(band + 1) / Width(band));
            if (band is 3 or 5) parts.Box(at, axis, (size * 1.7f).WithY(8f), Ivory, foot.Y);
        }
        parts.Light(foot + new Vector3(0f, tower.height * 0.45f, -20f), (Vermilion * 0.5f).WithAlpha(0f), tower.height * 0.5f);
        parts.Light(foot + new Vector3(0f, tower.height, 0f), MapParts.Beacon.WithAlpha(0f), 9f, 0.5f);
        Clear(foot, Width(0) * 0.8f);
    }

    void Wheel(MapPlan.Landmark wheel)
    {
        const int Spokes = 16;
        // With the hub at height minus radius the top of the rim meets the full height. For 100 m
        // the radius is 46, the hub is at 54 and the lowest car hangs 8 m above the foot.
        float radius = wheel.height * 0.46f;
        Vector3 foot = land.Ground(wheel.at), hub = foot + new Vector3(0f, wheel.height - radius, 0f), leg = new(radius * 0.45f, 0f, 0f);
        Vector3 Car(int spoke) => hub + new Vector3(Vector2.FromAngle(360f * spoke / Spokes) * radius, 0f);
        // One point more than there are spokes: the last repeats the first and closes the ring.
        // The loop below stops before it, so no spoke or light is doubled.
        Vector3[] rim = [.. Enumerable.Range(0, Spokes + 1).Select(Car)];
        parts.Line(rim, MapParts.LineKind.Cable, 1.6f, Pink);
        for (int i = 0; i < Spokes; i++)
        {
            parts.Line([hub, rim[i]], MapParts.LineKind.Cable, 0.5f, MapParts.Cold.WithAlpha(0.6f));
            parts.Light(rim[i], Pink.WithAlpha(0f), 8f, (i + 1f) / Spokes);
        }
        foreach (Vector3 stand in new[] { foot - leg, foot + leg }) parts.Line([stand, hub], MapParts.LineKind.Cable, 1.2f, Ivory);
        Clear(foot, radius * 0.7f);
    }

    // Two pylons and their cables; the deck is a highway's.
    void Bridge(MapPlan.Landmark bridge)
    {
        const int Hangers = 28;
        Vector2 axis = (bridge.to - bridge.at).Normalized();
        Vector3 Cable(float t, Vector2 aside)
        {
            // The curve is 0 at mid-span and at both ends and 1 at t = 0.25 and 0.75, where the
            // pylons stand. In between it falls as a square, which gives the hanging shape.
            float fromMiddle = MathF.Abs(t - 0.5f) * 4f, sag = Maths.Square(fromMiddle < 1f ? fromMiddle : 2f - fromMiddle);
            return (Vector2.Lerp(bridge.at, bridge.to, t) + aside).AtHeight(Maths.Lerp(MapWays.DeckHeight + 4f, bridge.height, sag));
        }
        foreach (Vector2 aside in new[] { axis.Perpendicular * 10f, axis.Perpendicular * -10f })
        {
            // Hangers must be a multiple of 4: with 28, points 7 and 21 fall on the pylons, and
            // the drawn cable reaches their tops.
            Vector3[] cable = [.. Enumerable.Range(0, Hangers + 1).Select(i => Cable((float)i / Hangers, aside))];
            parts.Line(cable, MapParts.LineKind.Cable, 0.8f, MapParts.Cold.WithAlpha(0.8f));
            foreach (Vector3 point in cable.Where((_, i) => i % 2 == 1)) parts.Light(point, MapParts.Cold.WithAlpha(0f), 5f);
            foreach (Vector3 top in new[] { Cable(0.25f, aside), Cable(0.75f, aside) })
            {
                // Starts at height 0 and is top.Y + 4 tall, so the pylon stands 4 m above its
                // cable.
                parts.Box(top.WithY(0f), axis, new Vector3(7f, top.Y + 4f, 5f), Ivory.WithAlpha(0.85f), 0f);
                parts.Light(top + new Vector3(0f, 8f, 0f), MapParts.Beacon.WithAlpha(0f), 6f, 0.3f);
                parts.Pool(top.XZ, top.XZ, 30f, 1.6f);
            }
        }
    }

    void Ship(MapPlan.Landmark ship)
    {
        Vector2 axis = (ship.to - ship.at).Normalized();
        float length = Vector2.Distance(ship.at, ship.to);
        // The stern lies a fifth of the way from at to to, and starts at 6 because the hull below
        // it is 6 high.
        Vector3 middle = ((ship.at + ship.to) / 2f).AtHeight(0f), stern = Vector2.Lerp(ship.at, ship.to, 0.2f).AtHeight(6f);
        parts.Box(middle, axis, new Vector3(length, 6f, length * 0.17f), MapParts.Concrete.WithAlpha(0f), MapParts.Unlit);
        parts.Box(stern, axis, new Vector3(length * 0.2f, 11f, length * 0.14f), Ivory.WithAlpha(0.5f), 0f, new Vector3(0f, 0f, 1f));
        // Dividing by 3 spreads the four lights evenly and puts one on each end.
        for (int i = 0; i < 4; i++) parts.Light(Vector2.Lerp(ship.at, ship.to, i / 3f).AtHeight(11f), MapParts.Warm.WithAlpha(0f), 6f);
        parts.Pool(ship.at, ship.to, 14f, 0.55f);
    }

    void Clear(Vector3 foot, float radius)
    {
        // The foot is given twice because Approach needs a segment; this makes a disc. Inside the
        // radius the values are negative, and they rise to 40 at the edge of the reach.
        parts.Taken.Approach([foot, foot], radius + 40f, radius);
        parts.Pool(foot.XZ, foot.XZ, radius * 2f, 1.3f);
    }
}
