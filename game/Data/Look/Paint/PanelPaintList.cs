/*
 * Moves panel paints between authored PanelPaint entries, a PaintElementSet and the garage store.
 * Resolve builds the set, WriteToGarageStore hands it to the store, and ReadFromGarageStore turns
 * the stored set back into entries; the last two share Describe.
 */
namespace Vantor.Data;

/// <summary>One painted panel, as content writes it.</summary>
public struct PanelPaint
{
    public PaintElement element;
    public string? finishId;
    public string colorId;
    public bool followsBody;
}

/// <summary>Turns authored lists of panels into a set, and takes them to and from the garage.</summary>
public static class PanelPaintList
{
    public static PaintElementSet Resolve(IEnumerable<PanelPaint> panels)
    {
        var set = PaintElementSet.None;
        // Null counts as an empty list. Where a panel is listed twice, the later entry replaces
        // the earlier.
        foreach (var panel in panels ?? [])
        {
            var finish = PaintPresetCatalog.GetById(panel.finishId);
            set = panel.followsBody
                ? set.WithBodyColour(panel.element)
                : set.With(panel.element, finish, PaintColorCatalog.Resolve(finish.Id, panel.colorId));
        }
        return set;
    }

    public static void WriteToGarageStore(CarDefinition car, PaintElementSet set)
    {
        // Goes through unpainted panels too: one with no choice recorded is passed on with a null
        // finish and colour.
        foreach (var panel in PaintElementSet.Elements.Select(element => Describe(set, element)))
            GarageCustomizationStore.SetPaintElement(
                car, panel.element, panel.finishId, panel.followsBody ? GarageSlots.FollowBody : panel.colorId);
    }

    public static void ReadFromGarageStore(CarDefinition car, List<PanelPaint> panels)
    {
        var set = GarageCustomizationStore.GetPaintElements(car);
        panels.Clear();
        panels.AddRange(PaintElementSet.Elements
            .Where(element => set.Has(element) || set.FollowsBody(element))
            .Select(element => Describe(set, element)));
    }

    /// <summary>
    /// Has is checked because an unpanelled paint slot holds finish index 0 and would otherwise
    /// report pearl.
    /// </summary>
    static PanelPaint Describe(PaintElementSet set, PaintElement element) => new()
    {
        element = element,
        finishId = set.Has(element) ? set.GetFinish(element).Id : null,
        colorId = set.Get(element).Id,
        followsBody = set.FollowsBody(element),
    };
}
