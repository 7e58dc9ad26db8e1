using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>Paints the map from above. Shade is a soft field: the shaders cut it along a leafy edge.</summary>
public sealed class AboveMapPainter
{
    const int MostTexels = 4 << 20, Block = AboveMap.BlockSide;
    const float FinestTexel = 0.5f, Border = 60f;

    /// <summary>Trees that stand further from the asphalt, or higher above it, would only blacken the whole road.</summary>
    const float CastingEdge = 13f, CastingHeight = 16f;

    /// <summary>Shadows are no longer than under a sun whose height has this tangent.</summary>
    const float LowestSun = 0.5f;
    const float ShadeSoftness = 3f, PoolRadius = 16f;

    readonly Roadside roadside;
    readonly AboveMap map;
    readonly float texel;

    AboveMapPainter(Roadside roadside)
    {
        this.roadside = roadside;
        var box = Bounds.Around(roadside.Points).Grown(Border);
        texel = Math.Max(FinestTexel, MathF.Sqrt(box.Size.X * box.Size.Z / MostTexels));
        var size = (Int2.Floor(box.Size.XZ / texel / Block) + Int2.One) * Block;
        map = new AboveMap { area = new Rect(box.Min.XZ, (Vector2)size * texel), size = size, lowest = box.Min.Y, highest = box.Max.Y };
    }

    public static AboveMap Paint(Roadside roadside, FoliageBuild trees, LevelGame game)
    {
        var painter = new AboveMapPainter(roadside);
        var map = painter.map;
        map.suns = [.. (game.sky?.looks ?? []).Where(look => look.atmosphere?.treeShade > 0f).Select(look => look.atmosphere.KeyDirection)
            .Distinct()];
        map.shades = [.. map.suns.AsParallel().AsOrdered().Select(sun => painter.Shade(trees, sun))];
        painter.Lamps(game.lightPoints.Where(lamp => !lamp.always).Select(lamp => lamp.position));
        return map;
    }

    AboveMap.Layer Shade(FoliageBuild trees, Vector3 sun)
    {
        ushort[][] shade = NewLayer();
        var aMetreUp = -sun.XZ.Normalized() / Math.Max(LowestSun, sun.Y / sun.XZ.Length());
        foreach (var tree in trees.sectors.SelectMany(sector => sector))
        {
            var model = trees.models[tree.variant];
            if (roadside.Near(tree.position.XZ, 2f * CastingEdge) is not { Edge: < CastingEdge } verge) continue;
            float aboveRoad = tree.position.Y - verge.RoadHeight, height = model.height * tree.scale;
            if (aboveRoad > CastingHeight) continue;

            // The crown as a stack of discs: a cone for a slim tree, a ball for a broad one.
            bool slim = model.width < 0.6f * model.height;
            for (float up = 0.3f; up < 1f; up += slim ? 0.08f : 0.2f)
            {
                float radius = model.width * tree.scale * (slim ? 0.5f * (1.05f - up) : 0.4f * MathF.Sin(MathF.PI * (up - 0.15f) / 0.95f));
                if (aboveRoad + up * height < 0f) continue;
                var centre = tree.position.XZ + aMetreUp * (aboveRoad + up * height);
                foreach (var (texels, place, away) in Around(shade, centre, radius + ShadeSoftness / 2f))
                    texels[place] = Math.Max(texels[place], Quantised(0.5f + (radius - away) / ShadeSoftness));
            }
        }
        ClearUnderRoofs(shade);
        return Packed(shade);
    }

    /// <summary>A rock shed throws a shade of its own, in which the trees' would show as spots.</summary>
    void ClearUnderRoofs(ushort[][] shade)
    {
        const float Step = 2f, BesideRoad = 2f;
        foreach (var span in StructureSpans.All.Where(span => span.kind == StructureKind.Gallery))
        {
            for (float along = span.start; along <= span.end; along += Step)
            {
                ref readonly var road = ref roadside.Layout.Geometry.Sample(roadside.Layout.SampleAt(along));
                float reach = Math.Max(road.widthLeft, road.widthRight) + BesideRoad;
                foreach (var (texels, place, _) in Around(shade, roadside.Layout.Point(along).XZ, reach)) texels[place] = 0;
            }
        }
    }

    /// <summary>
    /// A texel takes the height of the lamp that is nearest, a little beyond its pool so that the pool's rim reads it true.
    /// </summary>
    void Lamps(IEnumerable<Vector3> lamps)
    {
        ushort[][] pools = NewLayer(), heights = NewLayer();
        float reach = PoolRadius + 2f * texel;
        foreach (var lamp in lamps)
        {
            foreach (var (pool, height) in Around(pools, lamp.XZ, reach).Zip(Around(heights, lamp.XZ, reach)))
            {
                ushort light = Quantised(1f - pool.Away / PoolRadius);
                if (light < pool.Texels[pool.Place]) continue;
                pool.Texels[pool.Place] = light;
                height.Texels[height.Place] = Quantised(Maths.InverseLerp(map.lowest, map.highest, lamp.Y));
            }
        }
        (map.pools, map.lampHeights) = (Packed(pools), Packed(heights));
    }

    /// <summary>The texels of a layer within a circle, each as its block, its place in that and its distance from the centre.</summary>
    IEnumerable<(ushort[] Texels, int Place, float Away)> Around(ushort[][] layer, Vector2 centre, float radius)
    {
        var middle = (centre - map.area.Min) / texel - new Vector2(0.5f);
        Int2 low = Int2.Floor(middle - new Vector2(radius / texel)), high = Int2.Floor(middle + new Vector2(radius / texel));
        for (int y = Math.Max(0, low.Y + 1); y <= Math.Min(high.Y, map.size.Y - 1); y++)
        {
            for (int x = Math.Max(0, low.X + 1); x <= Math.Min(high.X, map.size.X - 1); x++)
            {
                float away = Vector2.Distance(middle, new Vector2(x, y)) * texel;
                int block = y / Block * (map.size.X / Block) + x / Block;
                if (away <= radius) yield return (layer[block] ??= new ushort[Block * Block], y % Block * Block + x % Block, away);
            }
        }
    }

    static ushort Quantised(float value) => (ushort)(Maths.Clamp01(value) * ushort.MaxValue);

    /// <summary>A block exists once it has been painted on.</summary>
    ushort[][] NewLayer() => new ushort[map.size.X / Block * (map.size.Y / Block)][];

    static AboveMap.Layer Packed(ushort[][] layer) => new()
    {
        blocks = [.. Enumerable.Range(0, layer.Length).Where(block => layer[block] != null)],
        texels = [.. layer.SelectMany(block => block ?? [])],
    };
}
