/*
 * Reads and writes how a car is fitted out: wheels, paint, stance, lights, hangers and the like.
 * No look is kept here; the calls go on to the garage store, except that the performance stage
 * comes from CarPerformanceStore. The properties act on whatever SelectedCar returns at that
 * moment, so they follow the player's pick, while the methods with a car parameter leave that pick
 * alone. The hanger methods take a mount instead of a car, and so they too act on the selected
 * one.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Garage = Vantor.Data.GarageCustomizationStore;
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Data;

// Shortcuts to the garage's choices, for the selected car and for any other.
public static partial class SelectionState
{
    /// <summary>
    /// Goes through GetVisualCustomization below, which accepts a null car. SelectedCar can be null
    /// in spite of its type, when no car is cached, saved or registered.
    /// </summary>
    public static CarVisualCustomization SelectedVisualCustomizationForCurrentCar => GetVisualCustomization(SelectedCar);
    public static CarHangerCustomization SelectedHangersForCurrentCar => Garage.GetHangerCustomization(SelectedCar);
    /// <summary>
    /// Has no setter: SetUnderglowPreset and SetUnderglowColor make the change and want the car
    /// named, so pass SelectedCar to them for the current one.
    /// </summary>
    public static UnderglowCustomization SelectedUnderglowForCurrentCar => Garage.GetUnderglow(SelectedCar);
    public static LightWeaveCustomization SelectedLightWeaveForCurrentCar => Garage.GetLightWeave(SelectedCar);
    public static int PerformanceStageForCurrentCar => CarPerformanceStore.CompletedStage(SelectedCar);

    /// <summary>
    /// Each read and each write asks for SelectedCar anew, so a wheel read before a change of car
    /// and assigned after it lands on the new car. Null is a legal value here and goes to the store
    /// as it is.
    /// </summary>
    public static WheelDefinition? SelectedWheelForCurrentCar
    {
        get => Garage.GetSelectedWheel(SelectedCar);
        set => Garage.SetSelectedWheel(SelectedCar, value);
    }

    public static SteeringWheelDefinition? SelectedSteeringWheelForCurrentCar
    {
        get => Garage.GetSelectedSteeringWheel(SelectedCar);
        set => Garage.SetSelectedSteeringWheel(SelectedCar, value);
    }

    public static MufflerVariant SelectedMufflerForCurrentCar
    {
        get => Garage.GetSelectedMuffler(SelectedCar);
        set => Garage.SetSelectedMuffler(SelectedCar, value);
    }

    public static ExhaustDefinition? SelectedExhaustForCurrentCar
    {
        get => Garage.GetSelectedExhaust(SelectedCar);
        set => Garage.SetSelectedExhaust(SelectedCar, value);
    }

    public static ExhaustFinish SelectedExhaustFinishForCurrentCar
    {
        get => Garage.GetSelectedExhaustFinish(SelectedCar);
        set => Garage.SetSelectedExhaustFinish(SelectedCar, value);
    }

    public static SpoilerDefinition? SelectedSpoilerForCurrentCar
    {
        get => Garage.GetSelectedSpoiler(SelectedCar);
        set => Garage.SetSelectedSpoiler(SelectedCar, value);
    }

    /// <summary>
    /// A preset carries its own shift colour, so assigning one makes two writes: the finish id,
    /// then the shift colour id. Drop the second and the store is never told which shift colour
    /// came with the new finish.
    /// </summary>
    public static PaintPreset SelectedPaintPresetForCurrentCar
    {
        get => Garage.GetPaintPreset(SelectedCar);
        set
        {
            Garage.SetPaintPreset(SelectedCar, value.Id);
            Garage.SetPaintShiftColor(SelectedCar, value.ShiftColorId);
        }
    }

    /// <summary>
    /// The getter returns a whole PaintColor, but the setter hands over only its id, so a change to
    /// its other members does not reach the store this way.
    /// </summary>
    public static PaintColor SelectedPaintColorForCurrentCar
    {
        get => Garage.GetPaintColor(SelectedCar);
        set => Garage.SetPaintColor(SelectedCar, value.Id);
    }

    public static PaintPreset SelectedRimFinishForCurrentCar
    {
        get => Garage.GetRimFinish(SelectedCar);
        set => Garage.SetRimFinish(SelectedCar, value.Id);
    }

    public static PaintColor SelectedRimColorForCurrentCar
    {
        get => Garage.GetRimColor(SelectedCar);
        set => Garage.SetRimColor(SelectedCar, value.Id);
    }

    /// <summary>
    /// Stance is written as a whole. To change one value, read the settings, alter that value and
    /// assign the result back, or the setter never runs.
    /// </summary>
    public static StanceSettings SelectedStanceForCurrentCar
    {
        get => Garage.GetStanceSettings(SelectedCar);
        set => Garage.SetStanceSettings(SelectedCar, value);
    }

    public static TireSettings SelectedTiresForCurrentCar
    {
        get => Garage.GetTireSettings(SelectedCar);
        set => Garage.SetTireSettings(SelectedCar, value);
    }

    public static WheelDefinition? GetSelectedWheel(CarDefinition car) => Garage.GetSelectedWheel(car);

    /// <summary>
    /// Declares a wheel that is not null; the property for the current car also lets null through.
    /// </summary>
    public static void SetSelectedWheel(CarDefinition car, WheelDefinition wheel) => Garage.SetSelectedWheel(car, wheel);

    public static SteeringWheelDefinition? GetSelectedSteeringWheel(CarDefinition car) => Garage.GetSelectedSteeringWheel(car);

    public static void SetSelectedSteeringWheel(CarDefinition car, SteeringWheelDefinition wheel) =>
        Garage.SetSelectedSteeringWheel(car, wheel);

    public static MufflerVariant GetSelectedMuffler(CarDefinition car) => Garage.GetSelectedMuffler(car);

    public static void SetSelectedMuffler(CarDefinition car, MufflerVariant muffler) => Garage.SetSelectedMuffler(car, muffler);

    public static ExhaustDefinition? GetSelectedExhaust(CarDefinition car) => Garage.GetSelectedExhaust(car);

    public static void SetSelectedExhaust(CarDefinition car, ExhaustDefinition exhaust) => Garage.SetSelectedExhaust(car, exhaust);

    public static SpoilerDefinition? GetSelectedSpoiler(CarDefinition car) => Garage.GetSelectedSpoiler(car);

    public static void SetSelectedSpoiler(CarDefinition car, SpoilerDefinition spoiler) => Garage.SetSelectedSpoiler(car, spoiler);

    public static PaintPreset GetPaintPreset(CarDefinition car) => Garage.GetPaintPreset(car);

    /// <summary>
    /// Passes on the finish id alone. A caller that wants the preset's shift colour as well must
    /// set that separately, as the setter of SelectedPaintPresetForCurrentCar does.
    /// </summary>
    public static void SetPaintPreset(CarDefinition car, string finishId) => Garage.SetPaintPreset(car, finishId);

    public static PaintColor GetPaintColor(CarDefinition car) => Garage.GetPaintColor(car);

    public static void SetPaintColor(CarDefinition car, string colorId) => Garage.SetPaintColor(car, colorId);

    public static PaintPreset GetRimFinish(CarDefinition car) => Garage.GetRimFinish(car);

    public static void SetRimFinish(CarDefinition car, string finishId) => Garage.SetRimFinish(car, finishId);

    public static PaintColor GetRimColor(CarDefinition car) => Garage.GetRimColor(car);

    public static void SetRimColor(CarDefinition car, string colorId) => Garage.SetRimColor(car, colorId);

    public static StanceSettings GetStanceSettings(CarDefinition car) => Garage.GetStanceSettings(car);

    public static void SetStanceSettings(CarDefinition car, StanceSettings stance) => Garage.SetStanceSettings(car, stance);

    public static TireSettings GetTireSettings(CarDefinition car) => Garage.GetTireSettings(car);

    public static void SetTireSettings(CarDefinition car, TireSettings tires) => Garage.SetTireSettings(car, tires);

    public static CarVisualCustomization GetVisualCustomization(CarDefinition? car) => Garage.GetVisualCustomization(car);

    /// <summary>
    /// Preset and colour are separate writes, so changing both takes this call and
    /// SetUnderglowColor.
    /// </summary>
    public static void SetUnderglowPreset(CarDefinition car, string presetId) => Garage.SetUnderglowPreset(car, presetId);

    public static void SetUnderglowColor(CarDefinition car, string colorId) => Garage.SetUnderglowColor(car, colorId);

    /// <summary>
    /// Writes only the end that is named; dressing another end takes another call.
    /// </summary>
    public static void SetLightWeave(CarDefinition car, CarLightLocation end, LightWeaveSelection selection) =>
        Garage.SetLightWeave(car, end, selection);

    /// <summary>
    /// Fetches the hangers of the selected car and picks the one at this mount.
    /// </summary>
    public static HangerSlotCustomization GetSelectedHanger(HangerMountPosition mount) => SelectedHangersForCurrentCar.For(mount);

    /// <summary>
    /// The hanger may be null, which is passed on to the store unchanged.
    /// </summary>
    public static void SetSelectedHanger(HangerMountPosition mount, HangerDefinition? hanger) =>
        Garage.SetHanger(SelectedCar, mount, hanger);

    public static void SetSelectedHangerColor(HangerMountPosition mount, HangerColorChannel channel, string colorId) =>
        Garage.SetHangerColor(SelectedCar, mount, channel, colorId);
}
