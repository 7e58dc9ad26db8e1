using Vantor.Audio;
using Vantor.Car;
using Vantor.Car.Decals;

namespace Vantor.Data;

/// <summary>A used car that a new player can start with, as it stands on the lot.</summary>
public sealed class StarterCarOffer : AuthoredCarLook
{
    public const int DefaultMarketPrice = 2500;

    public CarDefinition car;
    public int marketPrice;    // Silver; it must fit a new player's purse
    public string remark = "";    // how it drives, for who has driven nothing yet

    public StarterCarOffer() { }

    public StarterCarOffer(CarDefinition car) => this.car = car;

    public CarDefinition Car => car;
    public string Remark => remark;
    public bool IsValid => car != null;
    public int MarketPrice => marketPrice > 0 ? marketPrice : DefaultMarketPrice;

    public WheelDefinition? ResolveWheel() => ResolveWheel(car);

    public ProceduralEngineAudio.MufflerVariant ResolveMuffler() => ResolveMuffler(car);

    public ExhaustDefinition? ResolveExhaust() => ResolveExhaust(car);

    public SpoilerDefinition? ResolveSpoiler() => ResolveSpoiler(car);

    public CarVisualCustomization ResolveVisualCustomization() => IsValid ? LookOn(car) : default;

    /// <summary>Another model drops what was shaped to the old one's body.</summary>
    public void SetAuthoredCar(CarDefinition model)
    {
        if (model == car) return;
        car = model;
        Decals.Clear();
        bodyState = fabricationState = "";
    }

    /// <summary>What of the look is neither paint nor parts, on a car of this model.</summary>
    public CarDecalRenderer? ApplyDetails(Node root)
    {
        if (!root.IsAlive()) return null;
        root.FindInChildren<ProceduralEngineAudio>()?.SetMuffler(ResolveMuffler());
        var renderer = CarDecalApplicator.Apply(root, Decals);
        FabricationApplicator.Apply(root, FabricationState);
        return renderer;
    }

    public void WriteToGarageStore() => WriteLook(car);

    public void ReadFromGarageStore()
    {
        if (IsValid) ReadLook(car);
    }
}
