namespace Vantor.Bakery.Levels;

// Which submesh holds what.
public sealed partial class PlacementMesher
{
    public static int SubCount(PlacementStyle style) => style == null ? 0 : SubCount(style.palette.Length, style.WireSubCount);

    public static int SubCount(int paletteLength, int wireSubs) => wireSubs + 2 * paletteLength + 1;

    public static int GlowSubmesh(int wireSubs) => wireSubs;

    public static int Submesh(int wireSubs, int entry, bool mid) => wireSubs + 2 * entry + (mid ? 2 : 1);

    /// <summary>For each palette entry, whether it draws flares or pools, which show only while the lamps are lit.</summary>
    public static bool[] LampEntries(PlacementStyle style)
    {
        if (style == null) return [];

        var lamps = style.catalog?.kinds.Where(kind => kind != null).Select(kind => kind.lamp) ?? [];
        HashSet<Material> materials = [style.lampPool, style.lampFlare, .. lamps.SelectMany(lamp => new[] { lamp.pool, lamp.flare })];
        return Array.ConvertAll(style.palette, material => material != null && materials.Contains(material));
    }
}
