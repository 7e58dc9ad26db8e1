/*
 * Turns the look written in an asset into a visual customization or into garage settings, and
 * reads one back from the garage. LookOn builds the look directly, without writing to the garage
 * store; WriteLook stores it there for a car, and ReadLook does the reverse, overwriting the
 * fields here. The Resolve methods, PaintOn and ColorIdOn fill gaps from the car, and both outward
 * paths share them where they handle the same setting. A new field therefore has to be carried
 * through the methods it concerns, or it is lost on one of the ways.
 */
using Vantor.Car;
using Garage = Vantor.Data.GarageCustomizationStore;
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Data;

/// <summary>
/// The look of a car that content brings along: a rival's, or a used one on offer. Whatever is left out is the car's own.
/// </summary>
public abstract class AuthoredCarLook : Asset
{
    public string paintPresetId = "", paintColorId = "";
    public WheelDefinition? wheel;
    public string rimFinishId = "", rimColorId = "";
    public StanceSettings stance;
    public VehicleWearSettings vehicleWear;
    public MufflerVariant muffler;
    public bool hasGarageMuffler;    // without it, the muffler above is ignored
    public ExhaustDefinition? exhaustPart;
    public SpoilerDefinition? spoiler;
    public List<DecalPlacement> decals = [];
    public string bodyState = "";
    public TireSettings tires;
    public List<PanelPaint> panelPaint = [];
    public string underglowPresetId = "", underglowColorId = "";
    public string fabricationState = "";

    /// <summary>
    /// A missing list is created and kept, so that what a caller adds through this property is not
    /// lost.
    /// </summary>
    public List<DecalPlacement> Decals => decals ??= [];
    public virtual string BodyState => bodyState ?? "";
    public virtual string FabricationState => fabricationState ?? "";
    /// <summary>
    /// A stance nobody filled in has a wheel scale of 0, which would leave no wheel to see; zero or
    /// less therefore means the default stance as a whole, whatever its other values say.
    /// </summary>
    public StanceSettings Stance => stance.WheelScale <= 0 ? StanceSettings.Default : stance.Normalized();
    public VehicleWearSettings Wear => vehicleWear.HasAnyWear ? vehicleWear.Sanitized() : VehicleWearSettings.Clean;

    public WheelDefinition? ResolveWheel(CarDefinition car) => wheel ?? car?.StockWheel;

    /// <summary>
    /// The flag is needed because an enum has no empty value: the field alone cannot tell a chosen
    /// muffler from one left out.
    /// </summary>
    public MufflerVariant ResolveMuffler(CarDefinition car) => hasGarageMuffler ? muffler : FactoryParts.Muffler(car);

    public ExhaustDefinition? ResolveExhaust(CarDefinition car) => exhaustPart ?? FactoryParts.Exhaust(car);

    /// <summary>
    /// The authored wing is checked against this car, so one that does not fit falls back to the
    /// stock wing, or to null.
    /// </summary>
    public SpoilerDefinition? ResolveSpoiler(CarDefinition car) => FactoryParts.SpoilerUnless(spoiler, car);

    protected PaintPreset PaintOn(CarDefinition car) => PaintPresetCatalog.GetById(paintPresetId.OrIfEmpty(car?.stockPaintPresetId));

    /// <summary>
    /// Hangers, light weave and rim lip have no fields here and come out as off, stock and factory;
    /// a subclass that has them must add them to the result.
    /// </summary>
    protected CarVisualCustomization LookOn(CarDefinition car)
    {
        // The paint comes first because its colour is resolved within that preset; the rim's
        // finish and colour follow the same pattern.
        var paint = PaintOn(car);
        var rim = RimFinishCatalog.GetById(rimFinishId);
        return new(
            paint, PaintColorCatalog.Resolve(paint.Id, ColorIdOn(car)), Stance, rim, RimColorCatalog.Resolve(rim.Id, rimColorId), Wear,
            UnderglowCustomization.FromIds(underglowPresetId, underglowColorId), CarHangerCustomization.Off, tires,
            PanelPaintList.Resolve(panelPaint), LightWeaveCustomization.Stock, RimLip.Factory, default);
    }

    protected void WriteLook(CarDefinition car)
    {
        // Stores the resolved wheel, not the bare field, so a look that names none writes the
        // car's stock wheel. Muffler, exhaust and spoiler are treated alike.
        Garage.SetSelectedWheel(car, ResolveWheel(car));
        Garage.SetPaintPreset(car, PaintOn(car).Id);
        Garage.SetPaintColor(car, ColorIdOn(car));
        Garage.SetRimFinish(car, rimFinishId);
        Garage.SetRimColor(car, rimColorId);
        Garage.SetStanceSettings(car, Stance);
        Garage.SetVehicleWear(car, Wear);
        Garage.SetSelectedMuffler(car, ResolveMuffler(car));
        Garage.SetSelectedExhaust(car, ResolveExhaust(car));
        Garage.SetSelectedSpoiler(car, ResolveSpoiler(car));
        Garage.SetDecals(car, Decals);
        Garage.SetBodyState(car, BodyState);
        Garage.SetTireSettings(car, tires);
        Garage.SetUnderglowPreset(car, underglowPresetId);
        Garage.SetUnderglowColor(car, underglowColorId);
        PanelPaintList.WriteToGarageStore(car, PanelPaintList.Resolve(panelPaint));
        Garage.SetFabricationState(car, fabricationState);
    }

    /// <summary>
    /// After this, blanks that meant the car's own may hold definite ids and parts, so the look no
    /// longer follows later changes to the car's stock equipment.
    /// </summary>
    protected void ReadLook(CarDefinition car)
    {
        var look = Garage.GetVisualCustomization(car);
        (paintPresetId, paintColorId) = (look.PaintPreset.Id, look.PaintColor.Id);
        (rimFinishId, rimColorId) = (look.RimFinish.Id, look.RimColor.Id);
        (stance, vehicleWear, tires) = (look.Stance, look.Wear, look.Tires);
        (underglowPresetId, underglowColorId) = (look.Underglow.Preset.Id, look.Underglow.Color.Id);
        (muffler, hasGarageMuffler) = (Garage.GetSelectedMuffler(car), true);
        wheel = Garage.GetSelectedWheel(car);
        exhaustPart = Garage.GetSelectedExhaust(car);
        spoiler = Garage.GetSelectedSpoiler(car);
        // The list is taken over without a copy made here.
        decals = Garage.GetDecals(car);
        bodyState = Garage.GetBodyState(car);
        fabricationState = Garage.GetFabricationState(car);
        // The store fills an existing list, so a missing one has to be created before the call.
        PanelPaintList.ReadFromGarageStore(car, panelPaint ??= []);
    }

    /// <summary>
    /// A blank colour means the car's stock colour, even where the look names a paint preset of its
    /// own.
    /// </summary>
    string? ColorIdOn(CarDefinition car) => paintColorId.OrIfEmpty(car?.StockPaintColor.Id);
}
