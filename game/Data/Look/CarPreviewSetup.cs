/*
 * Turns the ids and parts chosen for a preview into the look, stickers and parts to show, falling
 * back to the car's own wheel, exhaust and spoiler.
 */
using Vantor.Audio;

namespace Vantor.Data;

/// <summary>One dressed car for the preview studio. A part left out is the car's own.</summary>
public sealed class CarPreviewSetup : Asset
{
    public CarDefinition car;
    public WheelDefinition wheel;
    public ExhaustDefinition exhaust;
    public SpoilerDefinition spoiler;
    public ProceduralEngineAudio.MufflerVariant muffler;
    public string paintPresetId;
    public string paintColorId;
    public string rimFinishId;
    public string rimColorId;
    public StanceSettings stance = StanceSettings.Default;
    public string decalsJson;
    public bool headlights = true;

    public CarVisualCustomization ResolveCustomization()
    {
        var paint = PaintPresetCatalog.GetById(paintPresetId);
        var rim = RimFinishCatalog.GetById(rimFinishId);
        // The colours are looked up under the ids of the presets actually found, not the stored
        // ids, so preset and colour belong together. This constructor leaves wear clean and
        // underglow and hangers off.
        return new(paint, PaintColorCatalog.Resolve(paint.Id, paintColorId), stance, rim, RimColorCatalog.Resolve(rim.Id, rimColorId));
    }

    public List<DecalPlacement> ResolveDecals() => GarageCustomizationStore.DeserializeDecals(decalsJson);

    /// <summary>
    /// Null only when no wheel is chosen and the car is missing or has no stock wheel.
    /// </summary>
    public WheelDefinition? ResolveWheel() => wheel ?? car?.StockWheel;

    public ExhaustDefinition? ResolveExhaust() => exhaust ?? FactoryParts.Exhaust(car);

    public SpoilerDefinition? ResolveSpoiler() => FactoryParts.SpoilerUnless(spoiler, car);
}
