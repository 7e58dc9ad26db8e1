/*
 * Walks the same merged sites as Build and mixes in what their vertices and submeshes are made
 * from, then lets the rail and wire meshers add their own inputs. Whatever Build newly draws from
 * has to be mixed in here too, or a change to it leaves the number as it was.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

// Everything that a sector's placements depend on, folded into one number.
public sealed partial class PlacementMesher
{
    public static uint InputHash(float start, float end)
    {
        uint h = Basis;
        var style = PlacementSites.Style;
        if (style == null || PlacementSites.Catalog == null) return h;

        // Raising BuildVersion changes the hash of every stretch, even when no site has changed.
        MixU(ref h, BuildVersion);
        foreach (var (site, kind, model) in MergedSites(start, end))
        {
            MixF(ref h, site.position);
            MixF(ref h, site.rotation.X, site.rotation.Y, site.rotation.Z, site.rotation.W);
            MixF(ref h, site.kind, site.mirrored ? 1 : 0, site.scale, site.side);
            MixU(ref h, PlacementSites.KindHash.ElementAtOrDefault(site.kind));
            // The palette index picks the submesh, so reordering the palette must change the hash
            // though the materials stay the same.
            foreach (var material in MaterialsOf(site, kind, model, style)) MixU(ref h, style.PaletteIndex(material));
            // A pool is draped over the road, so it also depends on road stations up to half its
            // length before and after the lamp, even beyond start and end.
            if (HasPool(site, kind)) MixPool(ref h, site.along, kind.lamp.poolSize.Y);
        }
        RailMesher.Mix(ref h, start, end);
        WireMesher.Mix(ref h, start, end, style);
        return h;
    }

    /// <summary>A hash of a kind's fields and of the shapes of its models.</summary>
    public static uint KindHash(PlacementKind kind)
    {
        uint h = Style(kind);
        // Model gives none for a kind that is not merged, so its shape counts as 0; the footing's
        // shape is mixed in either way.
        MixU(ref h, Model(kind)?.Hash ?? 0);
        MixU(ref h, ModelCache.Of(kind?.footing.model)?.Hash ?? 0);
        return h;
    }

    static IEnumerable<Material> MaterialsOf(PlacementSites.Site site, PlacementKind kind, ModelCache.Flat model, PlacementStyle style)
    {
        var footing = FootingOf(site, kind);
        return
        [
            .. model.pieces.Select((_, piece) => PieceMaterial(kind, model, piece)),
            .. footing?.pieces.Select((_, piece) => FootingMaterial(kind, footing, piece)) ?? [],
            PoolMaterial(kind, style), FlareMaterial(kind, style),
        ];
    }

    static void MixPool(ref uint h, float along, float length)
    {
        foreach (var (road, _) in RoadUnderPool(along, length))
        {
            MixF(ref h, road.center);
            MixF(ref h, road.across);
            MixF(ref h, road.left, road.right_);
        }
    }
}
