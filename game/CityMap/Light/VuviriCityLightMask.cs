/*
 * Keeps one distance field for each road or area, and blends them with discs and caps into a
 * one-channel texture. Begin has to come first, since it sets the grid that the others write
 * through; an area then goes through BeginArea, AddAreaLine and EndArea. Changes mostly just set
 * the dirty flag, and Apply redraws the texture once for all of them before it hands texture and
 * rectangle to the shaders. Release drops everything, and Begin is needed again after it.
 */
using System.Runtime.InteropServices;

namespace Vantor.CityMap;

/// <summary>
/// A small picture of the ground that tells the map's shaders where the land is awake: by open roads, within whole passes.
/// </summary>
public sealed class VuviriCityLightMask
{
    /// <summary>
    /// Buffers are sized for the largest grid, so they can be reused whatever the shape of the
    /// rectangle.
    /// </summary>
    const int MaxSide = 256, MostTexels = (MaxSide + 1) * (MaxSide + 1);
    const float FarDistance = 10000f, DiscFade = 85f;

    static readonly ShaderId MaskId = "_VuviriLightMask", RectId = "_VuviriLightRect";

    readonly List<Road> roads = [];
    readonly Stack<Road> spare = [];
    readonly List<Disc> discs = [];
    readonly Cap[] caps = new Cap[2];
    readonly int[] floodStack = new int[MostTexels];
    readonly bool[] floodOutside = new bool[MostTexels];
    MaskGrid grid;
    bool dirty, capsOn;

    public Texture? Texture { get; private set; }
    public bool IsBuilt => Texture != null;

    /// <summary>Starts a new mask over a rectangle of world x and z.</summary>
    public void Begin(Rect rect)
    {
        // Roads are kept for reuse because each holds a field of 66,049 floats. Indexes handed out
        // before this call no longer count.
        roads.ForEach(spare.Push);
        roads.Clear();
        discs.Clear();
        // The longer side sets the cell, which keeps texels square: 5120 by 2560 m gives cells of
        // 20 m and a grid of 256 by 128.
        float cell = MathF.Max(rect.Width, rect.Height) / MaxSide;
        int Texels(float length) => Math.Max(8, Maths.CeilToInt(length / cell));
        (grid, capsOn, dirty) = (new MaskGrid(rect.Min, cell, Texels(rect.Width), Texels(rect.Height)), false, true);
        if (Texture?.Width == grid.Width && Texture.Height == grid.Height) return;
        Texture?.Destroy();
        Texture = new Texture(grid.Width, grid.Height, TextureFormat.R8)
        {
            Name = "VuviriLightMask", Wrap = TextureWrap.Clamp, Filter = TextureFilter.Bilinear,
        };
    }

    public int AddRoad(ReadOnlySpan<Vector3> polyline, Vector3 offset, float core, float fade, float weight)
    {
        Road road = spare.TryPop(out Road? used) ? used : new Road();
        road.Core = core;
        road.Fade = fade;
        road.Weight = weight;
        dirty = true;
        // A reused road still holds its old distances, so the part in use is reset first.
        road.Distance.AsSpan(0, grid.Count).Fill(FarDistance);
        // Reaching as far as the fade is enough, as RoadLight gives nothing from there on.
        grid.Splat(road.Distance, polyline, offset, fade);
        roads.Add(road);
        return roads.Count - 1;
    }

    /// <summary>
    /// With no line yet the whole field stays at FarDistance, so the area is dark for any fade
    /// below that.
    /// </summary>
    public int BeginArea(float core, float fade, float weight) => AddRoad([], Vector3.Zero, core, fade, weight);

    /// <summary>
    /// Two cells of reach only seed the field; EndArea spreads the distances further.
    /// </summary>
    public void AddAreaLine(int area, ReadOnlySpan<Vector3> polyline, Vector3 offset) =>
        grid.Splat(roads[area].Distance, polyline, offset, 2f * grid.Cell);

    /// <summary>Lights what the area's lines enclose; gaps of up to twice the wall still count as closed.</summary>
    public void EndArea(int area, float wall)
    {
        grid.Spread(roads[area].Distance);
        grid.FillEnclosed(roads[area].Distance, wall, floodStack, floodOutside);
        dirty = true;
    }

    public void AddDisc(Vector3 worldCentre, float radius)
    {
        discs.Add(new Disc(worldCentre.XZ, radius));
        dirty = true;
    }

    public void SetWeight(int road, float weight)
    {
        // An index of -1 is ignored. The clamped weight is compared, so asking for 1.5 where the
        // weight is 1 causes no redraw.
        if (road < 0 || road >= roads.Count || Maths.Approximately(roads[road].Weight, Maths.Clamp01(weight))) return;
        (roads[road].Weight, dirty) = (Maths.Clamp01(weight), true);
    }

    /// <summary>A cap cuts the light off beyond a road's loose end.</summary>
    public void SetCap(int index, bool on, Vector3 worldPoint, Vector3 outward)
    {
        // Caps compare by value, so setting the same one again leaves the mask as it is. The index
        // must be 0 or 1.
        var cap = new Cap(worldPoint.XZ, outward.XZ, on);
        (dirty, caps[index]) = (dirty || cap != caps[index], cap);
    }

    public void SetCapsEnabled(bool enabled) => (dirty, capsOn) = (dirty || enabled != capsOn, enabled);

    public void Apply()
    {
        if (!IsBuilt) return;
        if (dirty) Composite(Texture!.Edit<byte>());
        dirty = false;
        Shader.Globals.Set(MaskId, Texture);
        // The extent comes from the grid and not from the rectangle given to Begin, because
        // rounding up to whole texels can make the grid larger.
        Shader.Globals.Set(RectId, new Vector4(grid.Origin, 1f / (grid.Cell * grid.Width), 1f / (grid.Cell * grid.Height)));
    }

    public void Release()
    {
        Shader.Globals.Remove(MaskId);
        Texture?.Destroy();
        Texture = null;
        roads.Clear();
        spare.Clear();
        discs.Clear();
    }

    void Composite(Span<byte> pixels)
    {
        pixels.Clear();
        // The outermost texels stay 0, so with clamped wrapping everything beyond the rectangle
        // reads as dark.
        for (int row = 1; row < grid.Height - 1; row++)
        {
            for (int column = 1; column < grid.Width - 1; column++)
            {
                int texel = row * grid.Width + column;
                Vector2 place = grid.CentreOf(column, row);
                float light = RoadLight(texel);
                // Caps cut the light of roads only; discs are added afterwards and keep theirs.
                if (light > 0f && capsOn) light *= 1f - Cut(place, Nearest(texel));
                foreach (Disc disc in CollectionsMarshal.AsSpan(discs))
                {
                    float beyond = Vector2.Distance(place, disc.Centre) - disc.Radius;
                    if (beyond < DiscFade) light = float.MaxNative(light, 1f - Smooth(0f, DiscFade, beyond));
                }
                if (light > 0f) pixels[texel] = (byte)MathF.Round(Maths.Clamp01(light) * 255f);
            }
        }
    }

    float RoadLight(int texel)
    {
        float light = 0f;
        foreach (Road road in CollectionsMarshal.AsSpan(roads))
        {
            float distance = road.Distance[texel];
            // The strongest road wins and overlaps do not add up. Light is full up to Core and
            // gone at Fade.
            if (distance < road.Fade) light = float.MaxNative(light, road.Weight * (1f - Smooth(road.Core, road.Fade, distance)));
        }
        return light;
    }

    float Nearest(int texel)
    {
        float nearest = FarDistance;
        // Weights play no part here, so an unlit road counts as well.
        foreach (Road road in CollectionsMarshal.AsSpan(roads)) nearest = float.MinNative(nearest, road.Distance[texel]);
        return nearest;
    }

    float Cut(Vector2 place, float nearest)
    {
        float cut = 0f, radius = nearest + 15f;
        foreach (Cap cap in caps)
        {
            if (!cap.On) continue;
            Vector2 offset = place - cap.Point;
            // Near 1 where the cap's point is about as close as the nearest road, so another road
            // passing beyond the end keeps its light. With the nearest road 10 m away, the cut is
            // whole up to 25 m from the point and gone at 45 m.
            float endIsNearest = 1f - Smooth(radius * radius, Maths.Square(radius + 20f), offset.LengthSquared());
            cut = float.MaxNative(cut, endIsNearest * Smooth(-4f, 50f, Vector2.Dot(offset, cap.Outward)));
        }
        return cut;
    }

    /// <summary>
    /// The floor under the width avoids dividing by zero when both edges are equal, and gives a
    /// hard step instead.
    /// </summary>
    static float Smooth(float from, float to, float value) => Maths.SmoothStep((value - from) / float.MaxNative(to - from, 1e-4f));

    sealed class Road
    {
        public readonly float[] Distance = new float[MostTexels];
        public float Core, Fade, Weight;
    }

    readonly record struct Disc(Vector2 Centre, float Radius);

    readonly record struct Cap(Vector2 Point, Vector2 Outward, bool On);
}
