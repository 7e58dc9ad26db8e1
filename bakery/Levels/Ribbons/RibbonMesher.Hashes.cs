/*
 * Condenses what shapes one side of a sector's ribbons into a single number. InputHash starts from
 * a hash that StyleHash made and mixes in settings, samples, looks, gaps and ground. It calls the
 * same Scale, Foot and GiantScale that raise the columns, so a new input of the mesh has to be
 * mixed in here as well.
 */
using Vantor.Environment;
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

public sealed partial class RibbonMesher
{
    public static uint StyleHash(RibbonStyle style) => style == null ? 0 : Style(style) ^ unchecked(BuildVersion * VersionSpread);

    /// <summary>A hash of everything that one side of a sector's ribbons depends on, but for the run of its texture.</summary>
    public static uint InputHash(LevelGeometry g, RibbonStyle style, int sector, int side, uint styleHash, uint groundHash,
        RibbonLook[] looks = null)
    {
        uint h = styleHash ^ Basis;
        MixU(ref h, g.Settings.ribbonLayers);
        MixF(ref h, g.Settings.ribbonInnerSpread);
        g.SectorSamples(sector, out int first, out int count);
        for (int j = 0; j < count; j++)
        {
            int i = g.Wrap(first + j);
            ref readonly RoadSample s = ref g.Sample(i);
            MixF(ref h, s.position);
            MixF(ref h, s.right.X, s.right.Z, s.Width(side), g.Edge(i, side), g.Clear(i, side), Scale(g, i, side), g.Gather(i, side));

            RibbonLook look = LookAt(looks, j, style);
            for (int layer = 1; look.stands.Any && layer <= g.Settings.ribbonLayers; layer++)
                MixF(ref h, GiantScale(look, s, side, Foot(g, style, i, side, layer)));
            // The style hash already covers a look that has this style at both ends, and its blend
            // can't change anything.
            if (look.from == style && look.to == style) continue;
            MixU(ref h, look.fromHash);
            MixU(ref h, look.toHash);
            MixF(ref h, look.t);
        }
        MixU(ref h, RibbonGap.Hash(g, sector, side));
        MixU(ref h, groundHash);
        return h;
    }
}
