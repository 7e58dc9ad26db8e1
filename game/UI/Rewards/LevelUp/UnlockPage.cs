namespace Vantor.UI.Rewards;

/// <summary>One thing that a level unlocks: a picture, a ball of paint or, without either, a swatch of two colours.</summary>
public readonly record struct UnlockEntry(string Label, Sprite? Icon, Color Top = default, Color Bottom = default, float Sheen = 0f)
{
    public UnlockEntry(string label, (Color Top, Color Bottom, float Sheen) look) : this(label, null, look.Top, look.Bottom, look.Sheen) { }

    public PaintPreset? Finish { get; init; }

    /// <summary>A new colour of the usual finish.</summary>
    public Color? Paint { get; init; }

    public bool HasSwatch => Icon == null && Finish == null && Paint == null;
}

/// <summary>The tiles that are shown together under one title.</summary>
public sealed record UnlockPage(string Category, IReadOnlyList<UnlockEntry> Entries);
