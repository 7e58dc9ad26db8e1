/*
 * Records which panels of a car have a paint of their own, as a value that is replaced and not
 * changed. With, Without and WithBodyColour each build a new set through the private constructor,
 * which swaps one panel and both masks. They keep a panel in at most one mask; in neither, it has
 * no choice recorded. Get and GetFinish don't check the masks, so ask Has first.
 */
using System.Runtime.CompilerServices;

namespace Vantor.Data;

/// <summary>
/// Numbered from 1, as Bit and IndexOf subtract 1: Hood has bit value 1 and slot 0, RearBumper bit
/// value 64 and slot 6.
/// </summary>
public enum PaintElement { Hood = 1, Roof, Trunk, Sill, Spoiler, FrontBumper, RearBumper }

/// <summary>The panels of a car that are painted apart from its body.</summary>
public readonly struct PaintElementSet
{
    public const int Count = 7;

    public static readonly IReadOnlyList<PaintElement> Elements = Enum.GetValues<PaintElement>();

    readonly Panels panels;
    readonly byte mask;    // panels with a paint of their own
    readonly byte bodyMask;    // panels that were put back to the body's paint on purpose

    PaintElementSet(in PaintElementSet source, PaintElement element, Panel panel, int mask, int bodyMask)
    {
        panels = source.panels;
        panels[IndexOf(element)] = panel;
        this.mask = (byte)mask;
        this.bodyMask = (byte)bodyMask;
    }

    public static PaintElementSet None => default;

    public bool Any => mask != 0;

    public static int Bit(PaintElement element) => 1 << ((int)element - 1);

    public bool Has(PaintElement element) => (mask & Bit(element)) != 0;

    public bool FollowsBody(PaintElement element) => (bodyMask & Bit(element)) != 0;

    public PaintColor Get(PaintElement element) => panels[IndexOf(element)].Color;

    /// <summary>
    /// An unpainted panel holds finish index 0, so this gives pearl just as for a panel painted
    /// pearl.
    /// </summary>
    public PaintPreset GetFinish(PaintElement element) => PaintPresetCatalog.All[panels[IndexOf(element)].Finish];

    /// <summary>A shifting panel shifts to the same second colour as the body.</summary>
    public PaintPreset GetFinish(PaintElement element, PaintPreset body) => GetFinish(element).WithShiftOf(body);

    /// <summary>
    /// Only the finish's place in the catalog is kept, so a picked shift colour is dropped here;
    /// the GetFinish that takes the body's finish supplies it again.
    /// </summary>
    public PaintElementSet With(PaintElement element, PaintPreset finish, PaintColor color) =>
        new(this, element, new Panel(color, (byte)PaintPresetCatalog.IndexOf(finish.Id)), mask | Bit(element), bodyMask & ~Bit(element));

    public PaintElementSet Without(PaintElement element) => new(this, element, default, mask & ~Bit(element), bodyMask & ~Bit(element));

    public PaintElementSet WithBodyColour(PaintElement element) =>
        new(this, element, default, mask & ~Bit(element), bodyMask | Bit(element));

    /// <summary>Whether the body needs more than one material. The spoiler has its own in any case.</summary>
    public bool AnyFinishOtherThan(string bodyFinishId)
    {
        var set = this;
        return Elements.Any(element => element != PaintElement.Spoiler && set.Has(element) && set.GetFinish(element).Id != bodyFinishId);
    }

    public bool SameAs(PaintElementSet other)
    {
        for (int index = 0; index < Count; index++)
        {
            if (panels[index].Color.Id != other.panels[index].Color.Id || panels[index].Finish != other.panels[index].Finish) return false;
        }
        return mask == other.mask && bodyMask == other.bodyMask;
    }

    public override bool Equals(object? other) => other is PaintElementSet set && SameAs(set);

    /// <summary>
    /// Equal sets have equal masks and so hash alike. Sets that differ only in colour share a hash,
    /// and Equals tells them apart.
    /// </summary>
    public override int GetHashCode() => mask | (bodyMask << Count);

    /// <summary>
    /// A value outside the enum lands on the spoiler's slot, so the index stays within the inline
    /// array.
    /// </summary>
    static int IndexOf(PaintElement element) =>
        (int)(element is >= PaintElement.Hood and <= PaintElement.RearBumper ? element : PaintElement.Spoiler) - 1;

    readonly record struct Panel(PaintColor Color, byte Finish);

    /// <summary>
    /// The panels lie inside the struct itself, so assigning a set copies all seven and no two sets
    /// share them.
    /// </summary>
    [InlineArray(Count)]
    struct Panels
    {
        Panel first;
    }
}
