using Vantor.Car.Effects;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>What a car needs on a road and not in a garage: its shadow, mirrored lights, smoke, marks, fire and its light, sparks, wind and cornering beam.</summary>
public static class CarEffects
{
    const string SmokeTune = "Effects/TyreSmoke";

    public static void Ensure(CarController_V2 car)
    {
        Node node = car.Node;
        node.GetOrAdd<CarGroundShadowController>();
        node.GetOrAdd<RearLightGroundGlowController>();
        node.GetOrAdd<HeadlightMirrorController>();
        if (node.FindInChildren<SimpleTyreSmoke>() == null)
            node.Add(Definitions.Fill(new SimpleTyreSmoke(), Assets.Load<DataAsset>(SmokeTune)!.Text, SmokeTune));
        node.GetOrAdd<TyreMarkController>();
        node.FindInChildren<VantorHeadlightEmitter>()?.Node.GetOrAdd<CorneringBeam>();
        ExhaustController.Of(car);
        node.GetOrAdd<FlameGroundGlowController>();
        node.GetOrAdd<WallSparksController_V2>();
        node.GetOrAdd<CarImpactFeedback>();
        node.GetOrAdd<PositionLightTrailController>();
        node.GetOrAdd<BodyWindLinesController>();
        node.GetOrAdd<CarWindLinesController>();
    }

    /// <summary>Hands over the pictures of flames, sparks and spray, which come when the cars are moving and would hold up a frame then.</summary>
    public static void Upload()
    {
        if (Graphics.DeviceName == "") return;
        ExhaustFlameVfx.Upload();
        SimpleTyreSmoke.UploadSpray();
    }

    /// <summary>For a ghost, which marks the road but neither burns, sparks nor stirs the air.</summary>
    public static void EnsureForGhost(CarController_V2 car)
    {
        Ensure(car);
        foreach (Component effect in car.Node.FindAllInChildren<Component>())
        {
            if (effect is ExhaustController or WallSparksController_V2 or CarImpactFeedback or PositionLightTrailController
                or BodyWindLinesController or CarWindLinesController) effect.Enabled = false;
        }
    }
}
