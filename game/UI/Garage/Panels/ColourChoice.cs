namespace Vantor.UI.Garage;

/// <summary>One colour of a short palette that is always in view whole.</summary>
public sealed class ColourChoice : Component
{
    [Authored] Graphic colour;
    [Authored] Node ring, badge;

    public Button? Button => field ??= Node.Get<Button>();

    /// <summary>Choices beyond the palette are hidden.</summary>
    public static void Show(ColourChoice[] choices, IReadOnlyList<PaintColor> palette, string? pickedId, string? onCarId)
    {
        foreach (var (index, choice) in choices.Index())
        {
            choice.Node.Active = index < palette.Count;
            if (index >= palette.Count) continue;
            PaintColor color = palette[index];
            (choice.colour.Tint, choice.ring.Active, choice.badge.Active) = (color.Color, color.Id == pickedId, color.Id == onCarId);
        }
    }
}
