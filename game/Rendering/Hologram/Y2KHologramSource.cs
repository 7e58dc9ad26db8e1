namespace Vantor.Rendering;

/// <summary>Pictures that have been prepared, with their glow, to be shown as holograms. Built from a ".hologram" text.</summary>
public sealed class Y2KHologramSource : Asset
{
    public static readonly ShaderId DataId = "_HoloData";

    public Entry[] entries = [];

    /// <summary>
    /// True when the sprite or texture has an entry that can be drawn; null asks for that of a graphic without a picture.
    /// </summary>
    public bool TryGet(Asset? key, [NotNullWhen(true)] out Entry? entry)
    {
        entry = null;
        foreach (var candidate in entries)
        {
            if (candidate.source == key) entry = candidate;
        }

        return entry?.material?.Properties.GetTexture(DataId) != null;
    }

    public sealed class Entry
    {
        public Asset source;
        public Material material;
        public Rect innerUV;    // where the picture itself lies in the prepared texture
        public Vector2 pixelSize, padding;
    }
}
