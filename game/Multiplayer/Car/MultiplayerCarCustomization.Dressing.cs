using System.Reflection;
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Replay;
using Vantor.Vehicle;
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Multiplayer;

// From the payload to a car. It is the build of a ghost with parts and a muffler, so the look is worked out as a ghost's is.
public sealed partial class MultiplayerCarCustomization
{
    /// <summary>The texts that a ghost's build has under the same names.</summary>
    static readonly (FieldInfo Ours, FieldInfo Theirs)[] SharedTexts =
    [
        .. typeof(MultiplayerCarCustomization).GetFields().Where(field => field.FieldType == typeof(string) && !field.IsStatic && field.Name != nameof(FabricationState))
            .Select(field => (field, typeof(GhostMetadata).GetField(field.Name)
                ?? throw new InvalidOperationException($"A ghost's build has no {field.Name}."))),
    ];

    /// <summary>Empty for a car that the game does not know.</summary>
    public CarPreviewRequest ToPreview() =>
        ContentRegistry.GetCarById(CarId) is { } car && car.Id == CarId ? ToPreview(car) : default;

    /// <summary>Dresses a spawned car, parts, look and voice; nothing happens to another model.</summary>
    public void Apply(CarController_V2 car, CarDefinition definition)
    {
        if (!car.IsAlive() || definition == null || CarId != definition.Id) return;
        Sanitize();
        car.ConfigurePerformanceContext(SelectionState.SelectedTrack, VehiclePerformanceModeResolver.ResolveCurrent());
        car.ApplyUpgrades(ResolveUpgrades(definition));
        if (car.Node.FindInChildren<ProceduralEngineAudio>() is { } engine)
        {
            engine.ApplyPreset(definition.engineAudio);
            if (Enum.IsDefined((MufflerVariant)Muffler)) engine.SetMuffler((MufflerVariant)Muffler);
            engine.SetForcedInductionState(car.ForcedInduction);
        }
        DisplayCarDresser.Dress(car, ToPreview(definition));
    }

    /// <summary>The parts of the car's own plan that are named here.</summary>
    public IReadOnlyList<VehicleUpgradeDefinition> ResolveUpgrades(CarDefinition definition) => UpgradeIds is not { Count: > 0 } ? []
        : [.. CarUpgradePlan.For(definition).AllParts().Where(part => part != null && UpgradeIds.Contains(part.Id, StringComparer.OrdinalIgnoreCase))];

    CarPreviewRequest ToPreview(CarDefinition car)
    {
        object boxed = new GhostMetadata();
        foreach (var (ours, theirs) in SharedTexts) theirs.SetValue(boxed, ours.GetValue(this));
        GhostMetadata build = (GhostMetadata)boxed with { Stance = Stance, Tires = Tires };
        SpoilerDefinition? spoiler = string.IsNullOrWhiteSpace(SpoilerId) ? null : ContentRegistry.GetSpoilerById(SpoilerId);
        return new CarPreviewRequest(
            car, ContentRegistry.GetWheelById(WheelId) ?? car.StockWheel ?? ContentRegistry.DefaultWheel,
            GhostCar.ResolveLook(build) with { Wear = Wear }, CarPreviewAngle.Default, Decals, GhostCar.ResolveExhaust(build, car),
            spoiler?.HasFitOn(car) == false ? car.StockSpoiler : spoiler, overrideSpoiler: true, bodyState: BodyState,
            fabricationState: FabricationState);
    }
}
