using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Rendering;

namespace Vantor.Bakery.Cars;

public sealed partial class CarAssembler
{
    const float BeamDipDegrees = 2.6f;

    /// <summary>One wide beam stands for both headlights: every beam is paid for in every lit pixel.</summary>
    void AddBeam(Node headlights)
    {
        var beam = new Node("Beam", headlights);
        beam.SetLocalPose(headlights.Child(0).LocalPosition.WithX(0), Turn.AboutRight(BeamDipDegrees));
        beam.Add(new Light { kind = LightKind.Spot, intensity = 230, range = 85, innerSpotAngle = 26, spotAngle = 92 });
        beam.Add<VantorHeadlightEmitter>();
        root.Add<CarOnlyHeadlightIsolation>();
    }

    void AddGlows()
    {
        var head = HeadLightGlowSettings.Load() ?? new();
        var rear = RearLightGlowSettings.Load() ?? new();

        // Pods are up while their lamps are lit.
        var pods = bodyNode.Find("PopUps");
        pods?.LocalRotation = Turn.AboutRight(-Finest.PopUp.Degrees);
        var headShell = new GlowShell(LitPatches(CarLightSignal.LowBeam), Vector3.Forward, head.ExpandDistance);
        pods?.LocalRotation = Quaternion.Identity;

        var rearShell = new GlowShell(LitPatches(CarLightSignal.Brake), Vector3.Back, rear.ExpandDistance);
        root.Add(new HeadLightGlowController { glowRenderers = [AddShell<HeadLightGlowMap>("HeadLightGlow", headShell)] });
        root.Add(new RearLightGlowController { glowRenderers = [AddShell<RearLightGlowMap>("RearLightGlow", rearShell)] });
    }

    /// <summary>Far cars do with their flares alone.</summary>
    MeshRenderer AddShell<TMap>(string name, GlowShell shell) where TMap : LampGlowMap, new()
    {
        var node = new Node(name, bodyNode);
        node.Add<TMap>().Configure(shell.PaintDistances(), shell.Projection, shell.Plane);
        Mesh mesh = shell.ToMesh();
        Mesh[] meshes = [.. Enum.GetValues<CarDetailLevel>().Select(level => level == CarDetailLevel.Far ? null : mesh)];
        return Show(node, meshes, Assets.Load<Material>(Materials + name));
    }

    /// <summary>The parts of the lenses that light up with a signal, without a brake light in the middle.</summary>
    Bounds[] LitPatches(CarLightSignal signal) =>
    [
        .. from view in root.FindAllInChildren<CarLightGlowView>()
           let island = profile.FindIsland(view.IslandId)
           let shape = island.glowShapes[view.ShapeIndex]
           where shape.signal == signal && Math.Abs(view.Node.Position.X) > .1f
           select new Bounds(view.Node.Position, new Vector3(InsideLens(shape).Size * island.projectionSize, 0)),
    ];
}
