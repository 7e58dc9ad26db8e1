using Vantor.Car.Effects;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>What a car needs on a road and not in a garage: its shadow, tail glow, smoke, marks and cornering beam.</summary>
public static class CarEffects
{
    const string SmokeTune = "Effects/TyreSmoke";

    public static void Ensure(CarController_V2 car)
    {
        Node node = car.Node;
        node.GetOrAdd<CarGroundShadowController>();
        node.GetOrAdd<RearLightGroundGlowController>();
        if (node.FindInChildren<SimpleTyreSmoke>() == null)
            node.Add(Definitions.Fill(new SimpleTyreSmoke(), Assets.Load<DataAsset>(SmokeTune).Text, SmokeTune));
        node.GetOrAdd<TyreMarkController>();
        node.FindInChildren<VantorHeadlightEmitter>()?.Node.GetOrAdd<CorneringBeam>();
    }
}
