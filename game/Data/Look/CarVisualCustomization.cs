/*
 * Bundles the choices that make up a car's look into one value that can be compared and passed
 * around. The shorter constructors form a chain: each fills in one more default and calls the next
 * longer one, until the primary constructor has all its arguments. A new part of the look
 * therefore needs a default only in the longest of them. The With methods return a changed copy
 * and leave the value they are called on as it was.
 */
using Vantor.Car;

namespace Vantor.Data;

/// <summary>The whole look of a car. However it was made, its wear is within range and its tyres are resolved.</summary>
public readonly record struct CarVisualCustomization(
    PaintPreset PaintPreset, PaintColor PaintColor, StanceSettings Stance, PaintPreset RimFinish, PaintColor RimColor,
    VehicleWearSettings Wear, UnderglowCustomization Underglow, CarHangerCustomization Hangers, TireSettings Tires,
    PaintElementSet PaintElements, LightWeaveCustomization LightWeave, RimLip RimLip, LicensePlateCustomization LicensePlate)
{
    public CarVisualCustomization(PaintPreset paint, PaintColor color, StanceSettings stance)
        : this(paint, color, stance, RimFinishCatalog.Default, RimColorCatalog.Default) { }

    public CarVisualCustomization(PaintPreset paint, PaintColor color, StanceSettings stance, PaintPreset rimFinish, PaintColor rimColor)
        : this(paint, color, stance, rimFinish, rimColor, VehicleWearSettings.Clean) { }

    public CarVisualCustomization(
        PaintPreset paint, PaintColor color, StanceSettings stance, PaintPreset rimFinish, PaintColor rimColor, VehicleWearSettings wear)
        : this(paint, color, stance, rimFinish, rimColor, wear, UnderglowCustomization.Off) { }

    public CarVisualCustomization(
        PaintPreset paint, PaintColor color, StanceSettings stance, PaintPreset rimFinish, PaintColor rimColor, VehicleWearSettings wear,
        UnderglowCustomization underglow)
        : this(paint, color, stance, rimFinish, rimColor, wear, underglow, CarHangerCustomization.Off) { }

    /// <summary>
    /// The last default is a factory plate: no text, the kana shown, and both poses without offset
    /// or turn.
    /// </summary>
    public CarVisualCustomization(
        PaintPreset paint, PaintColor color, StanceSettings stance, PaintPreset rimFinish, PaintColor rimColor, VehicleWearSettings wear,
        UnderglowCustomization underglow, CarHangerCustomization hangers)
        : this(paint, color, stance, rimFinish, rimColor, wear, underglow, hangers,
            TireSettings.Default, PaintElementSet.None, LightWeaveCustomization.Stock, RimLip.Factory, default)
    { }

    /// <summary>
    /// The cleaning stands twice because the two paths do not meet: the initializer sets the
    /// backing field directly with the constructor's argument, while init runs for a with
    /// expression or an object initializer. Dropping either would let raw values in on that path.
    /// Tires works the same way.
    /// </summary>
    public VehicleWearSettings Wear { get; init => field = value.Sanitized(); } = Wear.Sanitized();
    public TireSettings Tires { get; init => field = value.Resolved(); } = Tires.Resolved();

    public CarVisualCustomization WithPaintElements(PaintElementSet elements) => this with { PaintElements = elements };

    public CarVisualCustomization WithLightWeave(LightWeaveCustomization lightWeave) => this with { LightWeave = lightWeave };

    public CarVisualCustomization WithRimLip(RimLip lip) => this with { RimLip = lip };

    public CarVisualCustomization WithLicensePlate(LicensePlateCustomization plate) => this with { LicensePlate = plate };

    /// <summary>
    /// Sets the three together, so that a new finish is not left with the old rim's colour or lip.
    /// </summary>
    public CarVisualCustomization WithRim(PaintPreset finish, PaintColor color, RimLip lip) =>
        this with { RimFinish = finish, RimColor = color, RimLip = lip };
}
