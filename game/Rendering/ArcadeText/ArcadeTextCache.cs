namespace Vantor.Rendering;

/// <summary>
/// Makes textures of arcade lettering without stalling a frame, and keeps them. On the main thread: try to get the texture;
/// if there is none, start the composition, and hand its result back for the texture once it has completed.
/// </summary>
public static class ArcadeTextCache
{
    static readonly Dictionary<Key, Texture> Textures = [];
    static readonly Dictionary<Key, Task<ArcadeTextRenderer.Result>> Composing = [];

    // One composition already keeps every core busy, and its canvas is large.
    static readonly SemaphoreSlim ComposeGate = new(1, 1);

    /// <summary>Everything that changes the picture.</summary>
    public readonly record struct Key(
        string Text, float FontPixelSize, float Slant, float LetterSpacing, int Flags, ArcadeTextEffect Effect, int PaletteRevision)
    {
        public Key(ArcadeTextStyle style) : this(
            style.Text ?? "", style.FontPixelSize, style.SlantDegrees, style.LetterSpacing, FlagsOf(style), style.Effect,
            ArcadeTextPalette.PaletteRevision)
        {
        }

        static int FlagsOf(ArcadeTextStyle s) =>
            new[] { s.DropShadow, s.Glow, s.OuterOutline, s.LightOutline, s.InnerOutline, s.GradientFill, s.Shine, s.FineEdge }
                .Select((isOn, bit) => isOn ? 1 << bit : 0).Sum();
    }

    public static bool TryGetTexture(Key key, [NotNullWhen(true)] out Texture? texture) =>
        (texture = Textures.GetValueOrDefault(key).OrNull()) != null;

    /// <summary>The composition for a key: the one that is running or finished, else a new one.</summary>
    public static Task<ArcadeTextRenderer.Result> GetOrStartCompose(Key key, ArcadeTextStyle style)
    {
        if (Composing.GetValueOrDefault(key) is { IsFaulted: false, IsCanceled: false } known) return known;
        Composing.Remove(key);
        return Composing[key] = ComposeAsync(style.Clone(), ArcadeTextRenderer.RasterizeGlyphs(style), ArcadeTextPalette.Current.Capture());
    }

    public static Texture GetOrCreateTexture(Key key, ArcadeTextRenderer.Result result)
    {
        Composing.Remove(key);
        return TryGetTexture(key, out var texture) ? texture : Textures[key] = ArcadeTextRenderer.CreateTexture(result);
    }

    static async Task<ArcadeTextRenderer.Result> ComposeAsync(
        ArcadeTextStyle style, ArcadeTextRenderer.GlyphSet glyphs, ArcadeTextPalette.Snapshot palette)
    {
        await ComposeGate.WaitAsync().ConfigureAwait(false);
        try
        {
            return await Task.Run(() => ArcadeTextRenderer.Compose(style, glyphs, palette)).ConfigureAwait(false);
        }
        finally
        {
            ComposeGate.Release();
        }
    }
}
