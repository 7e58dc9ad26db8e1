/*
 * Fills in what nobody chose, first from the car's own definition and, for exhausts and mufflers,
 * then from a general default. A spoiler has no such last resort and may come out null.
 */
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Data;

/// <summary>What a car wears where nobody chose anything else. The car may be missing.</summary>
internal static class FactoryParts
{
    public static ExhaustDefinition? Exhaust(CarDefinition? car) => car?.StockExhaust ?? ContentRegistry.DefaultExhaust;

    public static MufflerVariant Muffler(CarDefinition? car) => car?.EngineAudio?.mufflerVariant ?? MufflerVariant.Stock;

    /// <summary>
    /// A wanted wing that does not fit this car also gives way to the stock one.
    /// </summary>
    public static SpoilerDefinition? SpoilerUnless(SpoilerDefinition? wanted, CarDefinition? car) =>
        wanted != null && wanted.HasFitOn(car) ? wanted : car?.StockSpoiler;

    public static ExhaustFinish FinishUnless(string? finishName, ExhaustDefinition? exhaust) =>
        Ids.Named<ExhaustFinish>(finishName) ?? exhaust?.StockFinish ?? ExhaustFinish.Plain;
}
