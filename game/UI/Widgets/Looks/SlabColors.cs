namespace Vantor.UI.Widgets;

/// <summary>
/// What a button does: the one thing to press on a screen, a purchase, a way back, something that cannot be undone, or a purchase beyond
/// the player's means. The last looks like a disabled one, but answers.
/// </summary>
public enum SlabKind { Act, Pay, Cancel, Danger, Short }

/// <summary>The tones of a slab. One with a rim neither glows nor has a line of light along its top.</summary>
sealed class SlabColors(uint upper, uint lower, uint lip, uint ink, uint? rim = null)
{
    public static readonly SlabColors Disabled = new(0x2A3B4B, 0x24333F, 0x101B26, 0x7C90A2);

    static readonly SlabColors[] Kinds =
    [
        new(0xFFBE57, 0xFFA02E, 0xC9600C, 0x1C0E02),
        new(0x9CFFDB, 0x59FFBF, 0x0E8F6C, 0x03221A),
        new(0x1D4260, 0x163650, 0x07182A, 0xEDF5FA, rim: 0x7FA3BC),
        new(0x5A1420, 0x47101A, 0x1E060C, 0xFFD9D9, rim: 0xFF5252),
        Disabled,
    ];

    public Color Upper { get; } = Color.FromRgb(upper);
    public Color Lower { get; } = Color.FromRgb(lower);
    public Color Lip { get; } = Color.FromRgb(lip);
    public Color Ink { get; } = Color.FromRgb(ink);
    public Color Rim { get; } = rim is { } rgb ? Color.FromRgb(rgb) : Color.Clear;
    public bool Glows => Rim.A == 0f && this != Disabled;
    public Color TopLine => Color.White.WithAlpha(Glows ? 0.55f : 0.06f);

    public static SlabColors Of(SlabKind kind) => Kinds[(int)kind];
}
