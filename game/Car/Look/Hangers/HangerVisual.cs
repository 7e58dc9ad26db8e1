namespace Vantor.Car.Look;

/// <summary>Colours a hanger's ring and strap, without touching the materials that it shares with others.</summary>
public sealed class HangerVisual : Component
{
    static readonly ShaderId BaseColorId = "_BaseColor", ColorId = "_Color";

    [Authored(Optional = true)] Renderer[] ringRenderers = [], strapRenderers = [];

    // A clone's renderers come without the colours that they were given.
    [Authored] Color ringColor, strapColor;
    [Authored] bool coloured;

    public Renderer[] RingRenderers => ringRenderers;
    public Renderer[] StrapRenderers => strapRenderers;

    public void CaptureRenderers()
    {
        var renderers = Node.FindAllInChildren<Renderer>();
        ringRenderers = [.. renderers.Where(renderer => renderer.Materials.Any(IsRing))];
        strapRenderers = [.. renderers.Where(renderer => renderer.Materials.Any(IsStrap))];
    }

    /// <summary>One renderer may hold both and a steel clip, so each colour keeps to its own slots.</summary>
    public void ApplyColors(Color ring, Color strap)
    {
        (ringColor, strapColor, coloured) = (ring, strap, true);
        foreach (var renderer in ringRenderers) Tint(renderer, ring, IsRing);
        foreach (var renderer in strapRenderers) Tint(renderer, strap, IsStrap);
    }

    protected override void OnCreate()
    {
        if (coloured) ApplyColors(ringColor, strapColor);
    }

    static bool IsRing(Material? material) => IsNamed(material, "Ring");

    static bool IsStrap(Material? material) => IsNamed(material, "Webbing") || IsNamed(material, "Stitch");

    static bool IsNamed(Material? material, string word) => material?.Name.Contains(word, StringComparison.OrdinalIgnoreCase) == true;

    static void Tint(Renderer renderer, Color color, Func<Material?, bool> isMeant)
    {
        bool hasOwn = renderer.Materials.Any(isMeant);
        foreach (var (slot, material) in renderer.Materials.Index())
        {
            if (material == null || (hasOwn && !isMeant(material))) continue;
            if (material.Has(BaseColorId)) renderer.SlotBlock(slot).Set(BaseColorId, color);
            if (material.Has(ColorId)) renderer.SlotBlock(slot).Set(ColorId, color);
        }
    }
}
