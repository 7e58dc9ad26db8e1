namespace Vantor.Rendering;

/// <summary>Pictures that have been prepared, with their glow, to be shown as holograms. Built from a ".hologram" text.</summary>
public sealed class Y2KHologramSource : Asset
{
    public static readonly ShaderId DataId = "_HoloData";

    public Entry[] entries = [];

    Dictionary<int, Entry> lookup;

    /// <summary>True when the sprite or texture has an entry that can be drawn; null asks for that of a graphic without a picture.</summary>
    public bool TryGet(Asset key, out Entry entry)
    {
        lookup ??= entries.GroupBy(each => each.source?.Id ?? 0).ToDictionary(group => group.Key, group => group.Last());
        return lookup.TryGetValue(key?.Id ?? 0, out entry) && entry.material?.Properties.GetTexture(DataId) != null;
    }

    public void Invalidate() => lookup = null;

    public sealed class Entry
    {
        public Asset source;
        public Material material;
        public Rect innerUV;    // where the picture itself lies in the prepared texture
        public Vector2 pixelSize, padding;
    }
}
