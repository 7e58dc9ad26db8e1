/*
 * Writes a car's paint into its body colour materials: the body's preset and colour, other colours
 * and finishes for single panels, and the second tones that a template brings along. ApplyPaint
 * walks the car's renderers, paints spoilers as pieces of their own, and for the rest lays the
 * panels over the body paint. Panels reach the shader as arrays indexed by PaintElement, which are
 * filled in the shared scratch arrays and then set on the material. Write passes over properties
 * that a material lacks, so the same calls serve different shaders.
 */
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

// Body paint. The scratch arrays are shared, so none of this is re-entrant.
public static partial class CarVisualCustomizationApplicator
{
    public const string BodyColorMaterialName = CarVisuals.BodyColorMaterialName, SpoilerMarker = "Spoiler";

    /// <summary>
    /// A slot number is a PaintElement cast to int, with the body at 0, so the scratch arrays,
    /// StockPanelIds and the bits of RepaintedPanels have to agree on this count and order.
    /// </summary>
    const int ElementSlots = 8;
    const string PreviewSuffix = " [Preview Instance]";

    static readonly Vector4[] ElementColorScratch = new Vector4[ElementSlots];
    static readonly Vector4[] ElementFinishAScratch = new Vector4[ElementSlots], ElementFinishBScratch = new Vector4[ElementSlots];

    /// <summary>By <see cref="PaintElement"/>; the body and the spoiler have no stock panel.</summary>
    static readonly ShaderId?[] StockPanelIds =
        [null, "_StockHood", "_StockRoof", "_StockTrunk", "_StockSill", null, "_StockFrontBumper", "_StockRearBumper"];

    static class PaintIds
    {
        public static readonly ShaderId BaseColor = "_BaseColor", Color = "_Color", Smoothness = "_Smoothness", Metallic = "_Metallic";
        public static readonly ShaderId PaintType = "_PaintType", MatteReflection = "_MatteReflectionStrength";
        public static readonly ShaderId PearlStrength = "_PearlStrength", PearlColor = "_PearlColor";
        public static readonly ShaderId FlakeStrength = "_FlakeStrength", FlakeDensity = "_FlakeDensity", FlakeTiles = "_FlakeTiles";
        public static readonly ShaderId CandyDepth = "_CandyDepth", CandyCoatStrength = "_CandyCoatStrength";
        public static readonly ShaderId ColorShiftColor = "_ColorShiftColor", ColorShiftStrength = "_ColorShiftStrength";
        public static readonly ShaderId ChromeStrength = "_GraphicChromeStrength", ChromeLowLightFloor = "_GraphicChromeLowLightFloor";
        public static readonly ShaderId ChromeLightResponse = "_GraphicChromeLightResponse";
        public static readonly ShaderId PatternLayer = "_PatternLayer", PatternShadow = "_PatternShadow", PatternFlip = "_PatternFlip";
        public static readonly ShaderId PatternTiles = "_PatternTiles", PatternLift = "_PatternLift";
        public static readonly ShaderId PaintElements = "_PaintElements", ElementColor = "_ElementColor", Repainted = "_Repainted";
        public static readonly ShaderId ElementFinishA = "_ElementFinishA", ElementFinishB = "_ElementFinishB";
    }

    /// <summary>
    /// Goes by a part of the name, so a copy with a suffix such as PreviewSuffix still counts as
    /// body paint.
    /// </summary>
    public static bool IsBodyColorMaterial([NotNullWhen(true)] Material? material) => material?.Name.Contains(BodyColorMaterialName) == true;

    /// <summary>Whether any of it takes paint. A black wing has a place for paint too, but no triangles there.</summary>
    public static bool HasPaint(MeshRenderer art) =>
        art.Materials.Index().Any(slot => IsBodyColorMaterial(slot.Item) && art.Mesh!.SubMeshes[slot.Index].IndexCount > 0);

    /// <summary>
    /// The first body colour material found speaks for the whole car; null if there is none.
    /// </summary>
    public static Color? FindPaint(Node car) => car.FindAllInChildren<Renderer>().SelectMany(static renderer => renderer.Materials)
        .FirstOrDefault(IsBodyColorMaterial)?.Properties.GetColor("_BaseColor");

    /// <summary>Whether the node, or one above it short of the root, is named as a spoiler.</summary>
    public static bool IsSpoiler(Node? node, Node root) => node != null && node != root
        && (node.Name.Contains(SpoilerMarker, StringComparison.OrdinalIgnoreCase) || IsSpoiler(node.Parent, root));

    public static void ApplyPaint(CarController_V2 car, PaintPreset preset, Color color) =>
        ApplyPaint(car, preset, color, PaintElementSet.None);

    public static void ApplyPaint(CarController_V2 car, PaintPreset preset, Color color, PaintElementSet elements)
    {
        if (!car.IsAlive()) return;
        // A spoiler without an entry of its own takes the preset and colour of the body.
        var (spoilerFinish, spoilerColor) = elements.Has(PaintElement.Spoiler)
            ? (elements.GetFinish(PaintElement.Spoiler, preset), elements.Get(PaintElement.Spoiler).Color)
            : (preset, color);
        int repainted = RepaintedPanels(car.AppliedDefinition, color, elements);
        foreach (var renderer in car.Node.FindAllInChildren<Renderer>())
        {
            for (int slot = 0; slot < renderer.Materials.Length; slot++)
            {
                if (!IsBodyColorMaterial(renderer.Materials[slot])) continue;
                var paint = PaintInstanceOwner.Own(car.Node, renderer, slot);
                // Written before the spoiler branches off, so that spoiler materials get the mask
                // as well.
                Write(paint, PaintIds.Repainted, repainted);
                if (IsSpoiler(renderer.Node, car.Node))
                {
                    // A spoiler is painted all over in one finish; the panel colours are for the
                    // body and would not belong on it.
                    ApplyPaintToMaterial(paint, spoilerFinish, spoilerColor);
                    continue;
                }
                // The order matters: this call ends by writing an empty set of elements, which
                // would wipe the panel colours if it came second.
                ApplyPaintToMaterial(paint, preset, color);
                ApplyPaintElementsToMaterial(paint, preset, elements);
            }
        }
        // Gets the body's colour alone, once for the car; the panels' colours are not passed on.
        CarFabricationRuntime.Find(car.Node)?.SetPaint(color);
    }

    /// <summary>Paints one material all over, but for its stock panels.</summary>
    public static void ApplyPaintToMaterial(Material? material, PaintPreset preset, Color color)
    {
        if (material == null) return;
        Write(material, PaintIds.BaseColor, color);
        Write(material, PaintIds.Color, color);
        Write(material, PaintIds.Smoothness, preset.Smoothness);
        Write(material, PaintIds.Metallic, preset.Metallic);
        Write(material, PaintIds.PearlStrength, preset.PearlStrength);
        if (material.Has(PaintIds.PaintType)) ApplyPaintType(material, preset);
        // Clears panel colours left from earlier paint. Stock panels survive, because the empty
        // set still lets them be read from the material.
        ApplyPaintElementsToMaterial(material, preset, PaintElementSet.None);
    }

    public static void ApplyPaintElementsToMaterial(Material material, PaintPreset body, PaintElementSet elements)
    {
        // A material without this property is left alone, and so is a null one.
        if (material?.Has(PaintIds.PaintElements) != true) return;
        bool enabled = elements.Any;
        // The body's colour comes from the base colour, so slot 0 stays empty here and only its
        // finish is packed.
        ElementColorScratch[0] = Vector4.Zero;
        PackFinish(body, linear: false, out ElementFinishAScratch[0], out ElementFinishBScratch[0]);
        for (int slot = 1; slot < ElementSlots; slot++)
        {
            var element = (PaintElement)slot;
            // The spoiler never counts as custom here, since ApplyPaint paints it through its own
            // materials. As it has no stock panel either, its slot ends up as zero.
            bool isCustom = element != PaintElement.Spoiler && elements.Has(element);
            // The w tells the kind of panel: 0 shows the body's paint, 1 is a colour of the
            // player's, and a stock tone brings its own 1 or 2. A player's colour wins over the
            // stock tone.
            ElementColorScratch[slot] = isCustom ? elements.Get(element).Color.WithAlpha(1)
                : elements.FollowsBody(element) ? Vector4.Zero : StockPanel(material, element);
            // A stock panel has a tone of its own but no finish, so it takes the body's.
            var finish = isCustom ? elements.GetFinish(element, body) : body;
            PackFinish(finish, linear: false, out ElementFinishAScratch[slot], out ElementFinishBScratch[slot]);
            // A stock tone is enough to switch the panels on, even when the player has painted
            // none.
            enabled |= ElementColorScratch[slot].W > 0.5f;
        }

        material.Properties.Set(PaintIds.PaintElements, enabled ? 1 : 0);
        material.Properties.Set(PaintIds.ElementColor, ElementColorScratch);
        material.Properties.Set(PaintIds.ElementFinishA, ElementFinishAScratch);
        material.Properties.Set(PaintIds.ElementFinishB, ElementFinishBScratch);
        // Needed only where a panel's finish differs from the body's, because the body's own type
        // has been applied to the material before.
        if (material.Has(PaintIds.PaintType) && elements.AnyFinishOtherThan(body.Id)) AnimeCarPaintTypeUtility.ApplyMixed(material);
    }

    /// <summary>A finish as the two vectors that Shaders/Vehicle/Paint.glsl reads.</summary>
    /// <param name="linear">For a reader that works in linear colour; the game's own shaders use screen colours.</param>
    public static void PackFinish(PaintPreset preset, bool linear, out Vector4 a, out Vector4 b)
    {
        // Only the colours of Pearl and ColorShift go through this; strengths, tiles and densities
        // are the same for both kinds of reader.
        Vector3 Rgb(Color color) => (linear ? color.ToLinear() : color).Rgb;
        (float extra, b) = preset.Type switch
        {
            AnimeCarPaintType.Metallic => (preset.FlakeStrength, new Vector4(preset.FlakeTiles, 0, 0, preset.FlakeDensity)),
            AnimeCarPaintType.Matte => (0, new Vector4(0, 0, 0, preset.MatteReflection)),
            AnimeCarPaintType.Pearl => (preset.PearlStrength, new Vector4(Rgb(preset.PearlTint), preset.FlakeStrength)),
            AnimeCarPaintType.Candy =>
                (preset.CandyDepth, new Vector4(preset.FlakeStrength, preset.FlakeTiles, preset.FlakeDensity, preset.CandyCoatStrength)),
            AnimeCarPaintType.ColorShift => (preset.ColorShiftStrength, new Vector4(Rgb(preset.ColorShiftColor), 0)),
            AnimeCarPaintType.Chrome => (preset.ChromeStrength, new Vector4(preset.ChromeLowLightFloor, 0, 0, preset.ChromeLightResponse)),
            AnimeCarPaintType.Pattern =>
                (preset.PatternLayer, new Vector4(preset.PatternFlip, preset.PatternTiles, preset.PatternLift, preset.PatternShadow)),
            _ => (0f, Vector4.Zero),
        };
        // The type comes first because the meaning of a.w and of all of b hangs on it. A Metallic
        // finish with strength 0.6, 40 tiles and density 0.3 gives a.w = 0.6 and b = (40, 0, 0,
        // 0.3), while for Candy the tiles sit in b.y.
        a = new Vector4((float)preset.Type, preset.Metallic, preset.Smoothness, extra);
    }

    /// <summary>Whether a panel that nobody has painted differs from the body.</summary>
    public static bool HasFactoryTone(CarController_V2? car, PaintElement element) => car != null && car.Node.FindAllInChildren<Renderer>()
        .SelectMany(renderer => renderer.Materials).Any(paint => IsBodyColorMaterial(paint) && StockPanel(paint, element) != Vector4.Zero);

    /// <summary>Gives a renderer its own copies of its paint materials, or of its rim materials, for a preview that keeps them.</summary>
    public static Material?[] CloneWritableMaterials(Renderer renderer, Material?[] source, bool rimMaterials)
    {
        // The suffix marks a copy made earlier, so calling this again on its own result copies
        // nothing twice.
        bool NeedsCopy([NotNullWhen(true)] Material? material) =>
            (rimMaterials ? IsRimMaterial(material) : IsBodyColorMaterial(material)) && !material.Name.EndsWith(PreviewSuffix);
        // Materials that need no copy keep their place, so slot numbers still match the submeshes.
        return renderer.Materials = [.. source.Select(material => NeedsCopy(material) ? CopyOf(material, PreviewSuffix) : material)];
    }

    /// <summary>A bit for each panel that has lost its factory colour, and with it its share of the livery.</summary>
    static int RepaintedPanels(CarDefinition definition, Color color, PaintElementSet elements)
    {
        // Alpha is not compared. Without a definition there is no factory colour to differ from,
        // so only the elements count. A changed body sets all eight bits, 255; an unchanged one
        // with slots 1 and 3 painted gives 2 + 8 = 10.
        bool bodyRepainted = definition != null && !definition.StockPaintColor.Color.Rgb.Approximately(color.Rgb);
        return Enumerable.Range(0, ElementSlots).Where(slot => bodyRepainted || elements.Has((PaintElement)slot)).Sum(slot => 1 << slot);
    }

    static void ApplyPaintType(Material material, PaintPreset preset)
    {
        // The type goes first, so that the preset's own figures are what remains where both set a
        // property. The figures of every type are written, not just the chosen one's, so none
        // linger from an earlier preset.
        AnimeCarPaintTypeUtility.Apply(material, preset.Type);
        Write(material, PaintIds.MatteReflection, preset.MatteReflection);
        Write(material, PaintIds.FlakeStrength, preset.FlakeStrength);
        Write(material, PaintIds.FlakeDensity, preset.FlakeDensity);
        Write(material, PaintIds.FlakeTiles, preset.FlakeTiles);
        Write(material, PaintIds.PearlColor, preset.PearlTint);
        Write(material, PaintIds.CandyDepth, preset.CandyDepth);
        Write(material, PaintIds.CandyCoatStrength, preset.CandyCoatStrength);
        Write(material, PaintIds.ColorShiftColor, preset.ColorShiftColor);
        Write(material, PaintIds.ColorShiftStrength, preset.ColorShiftStrength);
        Write(material, PaintIds.ChromeStrength, preset.ChromeStrength);
        Write(material, PaintIds.ChromeLowLightFloor, preset.ChromeLowLightFloor);
        Write(material, PaintIds.ChromeLightResponse, preset.ChromeLightResponse);
        Write(material, PaintIds.PatternLayer, preset.PatternLayer);
        Write(material, PaintIds.PatternShadow, preset.PatternShadow);
        Write(material, PaintIds.PatternFlip, preset.PatternFlip);
        Write(material, PaintIds.PatternTiles, preset.PatternTiles);
        Write(material, PaintIds.PatternLift, preset.PatternLift);
    }

    /// <summary>The second tone that a template gives a panel. w is 0 for none, and 1 or 2 by the band that its alpha lies in.</summary>
    static Vector4 StockPanel(Material material, PaintElement element)
    {
        // Covers the body and the spoiler, which have no id, and templates whose shader lacks this
        // panel.
        if (StockPanelIds[(int)element] is not { } id || !material.Has(id)) return Vector4.Zero;
        var tone = material.Properties.GetColor(id);
        // An alpha of 0.2 gives none, 0.5 gives 1 and 0.9 gives 2; the borders 0.25 and 0.75 both
        // fall to 1. As w is at least 1 for a tone, even a black one differs from zero, which
        // HasFactoryTone counts on.
        return tone.A < 0.25f ? Vector4.Zero : tone.WithAlpha(tone.A > 0.75f ? 2 : 1);
    }

    static Material CopyOf(Material material, string suffix)
    {
        var copy = material.Copy();
        // The suffix is added at the end and only once, so the checks by name keep working on
        // copies.
        if (!copy.Name.EndsWith(suffix)) copy.Name += suffix;
        return copy;
    }

    /// <summary>
    /// A single number travels in x, so that both kinds of value pass through the same check below.
    /// </summary>
    static void Write(Material material, ShaderId property, float value) => Write(material, property, new Vector4(value, 0, 0, 0));

    static void Write(Material material, ShaderId property, Vector4 value)
    {
        if (material.Has(property)) material.Properties.Set(property, value);
    }
}
