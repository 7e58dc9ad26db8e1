/*
 * Reads and writes the parts chosen for a car: wheels, steering wheel, exhaust, muffler and
 * spoiler. Slots hold ids or enum names; the getters look them up in the content registry or parse
 * them, and most fall back to what the car has from the factory. The exhaust slot needs care,
 * since older saves hold a muffler's name there, and AsMuffler tells the two apart. For spoilers,
 * a missing slot and an empty one mean different things.
 */
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;
using Slots = Vantor.Data.GarageSlots;

namespace Vantor.Data;

public static partial class GarageCustomizationStore
{
    public static WheelDefinition? GetDefaultWheel() => ContentRegistry.DefaultWheel;

    /// <summary>
    /// Falls through from the stored wheel to the car's stock wheel and then to the registry's
    /// default, so an id that finds no wheel is treated like no choice.
    /// </summary>
    public static WheelDefinition? GetSelectedWheel(CarDefinition? car) =>
        ContentRegistry.GetWheelById(Text(car, Slots.Wheels)) ?? car?.StockWheel ?? GetDefaultWheel();

    public static void SetSelectedWheel(CarDefinition? car, WheelDefinition? wheel)
    {
        if (wheel != null) Store(car, Slots.Wheels, wheel.Id);
    }

    public static string GetWheelIdForKey(string key) => TextForKey(key, Slots.Wheels);

    public static void SetWheelIdForKey(string key, string wheelId) => SetOptionIdForKey(key, Slots.Wheels, wheelId);

    /// <summary>
    /// There is no factory fallback here: null means that no steering wheel was chosen or found.
    /// </summary>
    public static SteeringWheelDefinition? GetSelectedSteeringWheel(CarDefinition? car) =>
        ContentRegistry.GetSteeringWheelById(Text(car, Slots.SteeringWheel));

    public static void SetSelectedSteeringWheel(CarDefinition? car, SteeringWheelDefinition? wheel)
    {
        // Null clears the choice, but only where a non-empty id is stored; otherwise nothing is
        // written.
        if (wheel != null || Text(car, Slots.SteeringWheel) is { Length: > 0 }) Store(car, Slots.SteeringWheel, wheel?.Id ?? "");
    }

    public static string GetSteeringWheelIdForKey(string key) => TextForKey(key, Slots.SteeringWheel);

    public static void SetSteeringWheelIdForKey(string key, string wheelId) => SetOptionIdForKey(key, Slots.SteeringWheel, wheelId);

    /// <summary>
    /// Reads through GetExhaustIdForKey, which blanks an old muffler name, so that the name is not
    /// looked up as an exhaust and the factory part is used.
    /// </summary>
    public static ExhaustDefinition? GetSelectedExhaust(CarDefinition? car) =>
        ContentRegistry.GetExhaustById(GetExhaustIdForKey(CarLoadoutKey.For(car))) ?? FactoryParts.Exhaust(car);

    /// <summary>
    /// The old muffler is moved only while the muffler slot is missing, so a muffler chosen since
    /// then wins over the older name.
    /// </summary>
    public static void SetSelectedExhaust(CarDefinition? car, ExhaustDefinition? exhaust)
    {
        if (exhaust == null) return;

        // An older save keeps its muffler in this slot, and must not lose it.
        if (AsMuffler(Text(car, Slots.Exhaust)) is { } old && Text(car, Slots.Muffler) == null) Put(car, Slots.Muffler, old.ToString());
        Store(car, Slots.Exhaust, exhaust.Id);
    }

    public static string GetExhaustIdForKey(string key) => TextForKey(key, Slots.Exhaust) is var id && AsMuffler(id) == null ? id : "";

    public static void SetExhaustIdForKey(string key, string exhaustId) => SetOptionIdForKey(key, Slots.Exhaust, exhaustId);

    /// <summary>
    /// Only a missing muffler slot leads on to the exhaust slot. If the text found is no muffler
    /// name, such as an exhaust's id, the factory muffler applies.
    /// </summary>
    public static MufflerVariant GetSelectedMuffler(CarDefinition? car) =>
        AsMuffler(Text(car, Slots.Muffler) ?? Text(car, Slots.Exhaust)) ?? FactoryParts.Muffler(car);

    public static void SetSelectedMuffler(CarDefinition? car, MufflerVariant muffler) => Store(car, Slots.Muffler, muffler.ToString());

    public static ExhaustFinish GetSelectedExhaustFinish(CarDefinition? car) => GetExhaustFinishOf(GetSelectedExhaust(car), car);

    /// <summary>The finish that an exhaust has on this car, or would have.</summary>
    public static ExhaustFinish GetExhaustFinishOf(ExhaustDefinition? exhaust, CarDefinition? car) =>
        FactoryParts.FinishUnless(Text(car, Slots.ExhaustFinish), exhaust);

    public static void SetSelectedExhaustFinish(CarDefinition? car, ExhaustFinish finish) =>
        Store(car, Slots.ExhaustFinish, finish.ToString());

    /// <summary>An empty slot means that the player took the spoiler off; a missing one, that they never touched it.</summary>
    public static SpoilerDefinition? GetSelectedSpoiler(CarDefinition? car)
    {
        // Blank text returns null before any lookup; passing it on to SpoilerUnless could bring
        // the factory spoiler back after the player took it off.
        string? id = Text(car, Slots.Spoiler);
        return id != null && string.IsNullOrWhiteSpace(id) ? null : FactoryParts.SpoilerUnless(ContentRegistry.GetSpoilerById(id), car);
    }

    public static void SetSelectedSpoiler(CarDefinition? car, SpoilerDefinition? spoiler)
    {
        // A spoiler that does not fit the car is ignored and the old choice stays. Null is stored
        // as empty text, which means taken off.
        if (spoiler == null || spoiler.HasFitOn(car)) Store(car, Slots.Spoiler, spoiler?.Id ?? "");
    }

    /// <summary>
    /// Null stands for a missing slot and empty text for a removed spoiler, matching what
    /// SetSpoilerIdForKey accepts, so a value read here can be handed back to it.
    /// </summary>
    public static string? GetSpoilerIdForKey(string key) =>
        GetSlotForKey(key, Slots.Spoiler, create: false) is { } slot ? slot.optionId ?? "" : null;

    /// <summary>Empty text takes the spoiler off; null goes back to the car's own.</summary>
    public static void SetSpoilerIdForKey(string key, string? spoilerId)
    {
        if (spoilerId != null) SaveIfChanged(GetSlotForKey(key, Slots.Spoiler, create: true), spoilerId);
        else if (GetEntry(Load(), key, create: false)?.slots.RemoveAll(slot => slot?.slotType == Slots.Spoiler) > 0) Save();
    }

    /// <summary>
    /// Enum.TryParse also accepts whole numbers as text, so an exhaust id must be neither a
    /// variant's name nor a plain number, or it would be read as a muffler.
    /// </summary>
    static MufflerVariant? AsMuffler(string? text) => Enum.TryParse(text, out MufflerVariant muffler) ? muffler : null;
}
