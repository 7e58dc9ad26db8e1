using Vantor.Rendering;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>
/// A title in arcade dress, as large as fits its rect together with its glow. It needs a raw image on its own node, which it keeps
/// switched off, and draws through a label of its own below it.
/// </summary>
public sealed class ArcadeText : Component, IResizeHandler
{
    public const string DefaultFontResourcePath = "Fonts/Oxanium-ExtraBold Arcade SDF";
    public const string LegacyDefaultFontResourcePath = "Fonts/Oxanium-ExtraBold SDF";
    public const float DesignSize = ArcadeTextRenderer.DesignSize;
    public const float LegacySlantDegrees = -12f, LegacyLetterSpacing = -1f;

    const string ChildName = "__ArcadeTextSdf";
    const float SmallestPixelSize = 24f, LargestPixelSize = 400f;

    static Font? cachedDefaultFont;
    static bool triedDefaultFont, loggedMissingFont;

    [Authored] string text = "PLAY";
    [Authored] ArcadeTextEffect effect;
    [Authored] bool wrap;
    [Authored] TextAlign align = TextAlign.Center;
    [Authored] float fontPixelSize = 104f;
    [Authored] Font fontOverride;
    [Authored] Color accent = Color.White;
    [Authored(Optional = true)] RawImage target;
    [Authored(Optional = true)] Text sdfTarget, sdfBackTarget;

    // On a slab the words are the slab's own label, which knows its ink.
    [Authored(Optional = true)] Text slabLabel;

    ArcadeTextSdfRenderer sdfRenderer;

    public string Text { get => text; set => Change(ref text, value ?? ""); }
    public bool Wrap { get => wrap; set => Change(ref wrap, value); }

    /// <summary>Left or right, the letters themselves touch that edge of the rect, so that they line up with flat text.</summary>
    public TextAlign Align { get => align; set => Change(ref align, value); }

    public ArcadeTextEffect Effect { get => effect; set => Change(ref effect, value); }
    public Font Font { get => fontOverride; set => Change(ref fontOverride, value); }

    /// <summary>Takes the place of the palette's blues, as the green and red of a verdict do. White leaves them.</summary>
    public Color Accent { get => accent; set => Change(ref accent, value); }

    public float FontPixelSize => fontPixelSize;

    /// <summary>Under a cover: handing over its letters would hold up the frame of the first title, and of each that comes after a pause.</summary>
    public static void Prepare()
    {
        foreach (Texture page in Assets.Load<Font>(DefaultFontResourcePath)?.Pages ?? []) Graphics.UploadForGood(page);
    }

    public static void ResetStatics() => (cachedDefaultFont, triedDefaultFont, loggedMissingFont) = (null, false, false);

    /// <summary>Sets up a title that was made at run time.</summary>
    public void Configure(string value, float pixelSize)
    {
        text = value ?? "";
        fontPixelSize = Maths.Clamp(pixelSize, SmallestPixelSize, LargestPixelSize);
        SyncAll();
    }

    void IResizeHandler.OnResized() => SyncAll();

    protected override void OnCreate() => SyncAll();

    protected override void OnEnable()
    {
        ArcadeTextPalette.GpuPaletteChanged += SyncAll;
        SyncAll();
    }

    protected override void OnDisable()
    {
        ArcadeTextPalette.GpuPaletteChanged -= SyncAll;
        DisableSdf();
    }

    protected override void OnDestroy() => sdfRenderer?.Dispose();

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        SyncAll();
    }

    void SyncAll()
    {
        target = target.OrNull() ?? Node.Get<RawImage>()!;
        target?.Touchable = false;
        DisableOldSdfChildren();
        slabLabel?.Value = text;
        if (slabLabel != null) target?.Enabled = false;
        else if (ResolveFont() is { } font && target != null) SyncSdf(font);
    }

    void DisableOldSdfChildren()
    {
        sdfBackTarget.OrNull()?.Enabled = false;
        foreach (var child in Node.Children)
        {
            if (child.Name.StartsWith(ChildName, StringComparison.Ordinal) && child.Get<Text>() is { } label && label != sdfTarget)
                label.Enabled = false;
        }
    }

    Font? ResolveFont()
    {
        if (fontOverride != null) return fontOverride;
        if (!triedDefaultFont)
            cachedDefaultFont = Assets.Load<Font>(DefaultFontResourcePath) ?? VantorFonts.ExtraBoldSdf;
        triedDefaultFont = true;

        var font = cachedDefaultFont ?? TextDefaults.Current.font;
        if (font == null && !loggedMissingFont)
            Log.Error($"[ArcadeText] The SDF font is missing. It belongs at \"{DefaultFontResourcePath}\".");
        loggedMissingFont |= font == null;
        return font;
    }

    void SyncSdf(Font font)
    {
        target.Enabled = false;
        sdfTarget = sdfTarget.OrNull() ?? CreateRuntimeSdfChild();
        if (!IsRunning)
        {
            DisableSdf();
            return;
        }

        sdfTarget.Node.Layer = Node.Layer;
        sdfTarget.Font = font;
        sdfTarget.AutoSize = sdfTarget.Touchable = false;
        sdfTarget.FontSize = DesignSize;
        sdfTarget.CharacterSpacing = LegacyLetterSpacing * 100f / DesignSize;
        sdfTarget.Wrap = wrap;
        sdfTarget.Align = align;
        sdfTarget.Color = accent;
        sdfTarget.Value = text;
        sdfTarget.Enabled = true;
        sdfRenderer ??= new ArcadeTextSdfRenderer(sdfTarget);
        sdfRenderer.Configure(effect, fitVisualEnvelope: true, LegacySlantDegrees, fontPixelSize);
    }

    Text CreateRuntimeSdfChild()
    {
        var child = new Node(ChildName, Node);
        child.Rect().Fill();
        return child.Add(new Text { RichText = false });
    }

    void DisableSdf()
    {
        sdfRenderer?.Deactivate();
        sdfTarget.OrNull()?.Enabled = false;
    }
}
