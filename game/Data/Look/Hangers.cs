/*
 * Describes the hangers on a car's two bumpers and turns their stored ids and offsets into usable
 * values. FromIds looks up the hanger and its two colours, and the slot's constructor passes the
 * offset through HangerPlacement.Clamp. Format and Parse are a pair: what one writes, the other
 * reads back to within the precision.
 */
namespace Vantor.Data;

public enum HangerMountPosition { Front, Rear }

public enum HangerColorChannel { Ring, Strap }

/// <summary>What hangs from one bumper.</summary>
public readonly record struct HangerSlotCustomization(
    HangerDefinition? Definition, PaintColor RingColor, PaintColor StrapColor, Vector3 LocalOffset)
{
    public static HangerSlotCustomization Off => new(null, HangerColorCatalog.DefaultRing, HangerColorCatalog.DefaultStrap, Vector3.Zero);

    /// <summary>
    /// Having no init accessor, it cannot be replaced in a with expression, so an offset always
    /// passes through Clamp in the constructor.
    /// </summary>
    public Vector3 LocalOffset { get; } = HangerPlacement.Clamp(LocalOffset);
    /// <summary>
    /// A definition without a template counts as no hanger, just like Off.
    /// </summary>
    public bool Enabled => Definition?.Template != null;

    public static HangerSlotCustomization FromIds(string? hangerId, string? ringColorId, string? strapColorId, Vector3 offset) => new(
        ContentRegistry.GetHangerById(hangerId),
        HangerColorCatalog.GetById(ringColorId, HangerColorChannel.Ring),
        HangerColorCatalog.GetById(strapColorId, HangerColorChannel.Strap),
        offset);
}

/// <summary>What hangs from both bumpers.</summary>
public readonly record struct CarHangerCustomization(HangerSlotCustomization Front, HangerSlotCustomization Rear)
{
    public static CarHangerCustomization Off => new(HangerSlotCustomization.Off, HangerSlotCustomization.Off);

    public HangerSlotCustomization For(HangerMountPosition mount) => mount == HangerMountPosition.Front ? Front : Rear;
}

/// <summary>How far a hanger may be moved from its hook, and how that is stored.</summary>
public static class HangerPlacement
{
    public const float MaxOffset = 4;
    public const float Precision = 0.001f;

    public static bool IsFinite(Vector3 offset) => offset.IsFinite();

    /// <summary>
    /// The finite check comes first because "not a number" fails every comparison with a limit. An
    /// offset of (3, 4, 0) has length 5 and is cut to length 4.
    /// </summary>
    public static Vector3 Clamp(Vector3 offset) => IsFinite(offset) ? offset.ClampLength(MaxOffset) : Vector3.Zero;

    /// <summary>
    /// Rounds to the nearest thousandth: 0.0126 becomes 13 steps, or 0.013.
    /// </summary>
    public static float Quantize(float value) => Maths.RoundToInt(value / Precision) * Precision;

    /// <summary>
    /// Exactly three readable numbers are needed; with two, four or a damaged one the hanger stays
    /// on its hook.
    /// </summary>
    public static Vector3 Parse(string? text) =>
        StoredText.Numbers(text) is [float x, float y, float z] ? Clamp(new(x, y, z)) : Vector3.Zero;

    public static string Format(Vector3 offset)
    {
        offset = Clamp(offset);
        // An offset shorter than one step is stored as empty text, which Parse reads as zero.
        if (offset.LengthSquared() < Precision * Precision) return "";
        // The invariant culture keeps the decimal point a point, as commas part the numbers: (0.5,
        // 0, -1.25) becomes 0.5,0,-1.25.
        return FormattableString.Invariant($"{Quantize(offset.X):0.###},{Quantize(offset.Y):0.###},{Quantize(offset.Z):0.###}");
    }
}

/// <summary>The colours of hangers' rings and straps.</summary>
public static class HangerColorCatalog
{
    /// <summary>
    /// The order matters: the first colour is the default for rings and the second for straps.
    /// </summary>
    static readonly PaintColor[] Colors =
    [
        new("sakura-pink", "Sakura Pink", Hex(0xFF4F91)),
        new("racing-red", "Racing Red", Hex(0xD61F2C)),
        new("signal-orange", "Signal Orange", Hex(0xF36B21)),
        new("ion-yellow", "Ion Yellow", Hex(0xFFD21F)),
        new("acid-lime", "Acid Lime", Hex(0x75D92B)),
        new("vantor-green", "Vantor Green", Hex(0x169B62)),
        new("shuto-cyan", "Shuto Cyan", Hex(0x21C7D9)),
        new("midnight-blue", "Midnight Blue", Hex(0x2458D6)),
        new("electric-violet", "Electric Violet", Hex(0x7544D9)),
        new("ice-white", "Ice White", Hex(0xE8EDF2)),
        new("gunmetal", "Gunmetal", Hex(0x424953)),
        new("carbon-black", "Carbon Black", Hex(0x111318)),
    ];

    public static IReadOnlyList<PaintColor> All => Colors;
    public static PaintColor DefaultRing => Colors[0];
    public static PaintColor DefaultStrap => Colors[1];

    public static IReadOnlyList<PaintColor> PaletteFor(string hangerId) => Colors;

    /// <summary>
    /// The channel only picks the default for an id that is null or unknown; both channels search
    /// the same colours.
    /// </summary>
    public static PaintColor GetById(string? id, HangerColorChannel fallback) =>
        Ids.Find(Colors, id, fallback == HangerColorChannel.Strap ? DefaultStrap : DefaultRing);

    public static Color Hex(int rgb) => Color.FromRgb((uint)rgb);
}
