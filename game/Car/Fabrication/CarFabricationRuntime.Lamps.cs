/*
 * Merges the parts that stand on one surface node into a single mesh, and sorts the flares of
 * their lamps into those that face the car's front and the rest. A rebuild clears the groups, adds
 * faces and flares part by part, uploads them and then calls ApplySignals, which needs the filled
 * lists. After that a change of the car's lights rewrites only flare levels and renderer
 * properties, and no mesh is built again.
 */
using Vantor.Car.Effects;
using Vantor.Car.Look;
using static Vantor.Car.Effects.VehicleLightFlareEmitter;

namespace Vantor.Car;

// The merged meshes, and the lamps among the parts, which follow the car's own lights.
public sealed partial class CarFabricationRuntime
{
    const int MaxFlaresPerKind = 24;
    const float FlareStrength = .45f, UsualFlareRadius = .04f, Unlit = .001f;

    CarLightController? lights;

    /// <summary>The levels for lamps that always shine, for those on the headlights' switch and for those on the brake's.</summary>
    Vector4 signals = new(1, 1, 0, 0);

    /// <summary>
    /// Parallel arrays of fixed size: entry i of each describes the same flare, and only entries
    /// below Count are in use.
    /// </summary>
    sealed class Flares
    {
        public readonly Vector3[] Points = new Vector3[MaxFlaresPerKind], Directions = new Vector3[MaxFlaresPerKind];
        public readonly Color[] Colors = new Color[MaxFlaresPerKind];
        public readonly float[] Radii = new float[MaxFlaresPerKind], Levels = new float[MaxFlaresPerKind];
        public readonly FabricationLightChannel[] Channels = new FabricationLightChannel[MaxFlaresPerKind];
        public VehicleLightFlareEmitter Emitter;
        public int Count;

        public void Upload(Node host, LampKind kind)
        {
            // An emitter that exists is called even without flares, so that it learns of a count
            // that fell to zero.
            if (Count > 0 || Emitter != null) Emitter = EnsureFabricated(host, kind, Points, Directions, Colors, Radii, Levels, Count);
        }
    }

    /// <summary>All parts on one piece of the body, drawn at once.</summary>
    sealed class Group : IDisposable
    {
        const string HostName = "Fabrication";

        readonly Node host;
        readonly Mesh mesh = new() { Name = "Fabrication (compiled)" };

        public Group(Node target)
        {
            Target = target;
            // A copy of a dressed car brings along what was built for the other.
            target.Find(HostName)?.DestroyNow();
            host = new Node(HostName, target) { Layer = target.Layer };
            Renderer = host.Add(new MeshRenderer { Mesh = mesh, Material = FabricationArt.SharedMaterial, Enabled = false });
            if (target.Get<MeshRenderer>() is { } skin) Renderer.LightLayers = skin.LightLayers;
            host.FindInParents<CarDetail>()?.Add(Renderer, [mesh, mesh, mesh, null]);
        }

        public Node Target { get; }
        public MeshRenderer Renderer { get; }
        public MeshBuilder Builder { get; } = new();
        public Flares Front { get; } = new();
        public Flares Rear { get; } = new();

        public void Clear()
        {
            Builder.Clear();
            (Front.Count, Rear.Count) = (0, 0);
        }

        public void Upload()
        {
            Builder.WriteTo(mesh);
            Front.Upload(host, LampKind.Headlight);
            Rear.Upload(host, LampKind.RearLight);
            Renderer.Enabled = mesh.IndexCount > 0;
        }

        public void SetHidden(bool hidden)
        {
            host.Active = !hidden;
            Front.Emitter?.SetFade(hidden ? 0 : 1);
            Rear.Emitter?.SetFade(hidden ? 0 : 1);
        }

        public void Dispose()
        {
            // The host may have gone already with the node it hangs on; the mesh was made by the
            // group and is released separately.
            if (host.IsAlive()) host.Destroy();
            mesh.Destroy();
        }
    }

    void BindLights()
    {
        // Each rebuild comes here, and leaving early while the controller lives keeps the handler
        // from being added twice.
        if (lights.IsAlive()) return;
        lights = Node.FindInParents<CarLightController>();
        lights?.SignalsChanged += ApplySignals;
    }

    void AddFlares(Group group, FabricationPartDefinition part, in FabricationObject placed, Vector3 place, Quaternion turn, float size)
    {
        if (!part.IsAuthored)
        {
            // The flare sits Shape.Z along the normal, and the narrower side sets its radius: .1
            // by .06 at size 1 gives .03.
            float radius = Math.Min(placed.Shape.X, placed.Shape.Y) * .5f;
            AddFlare(group, placed, place + Vector3.Transform(new Vector3(0, 0, placed.Shape.Z) * size, turn), turn, Vector3.Forward, radius * size);
            return;
        }
        // The same flip that FabricationArt.Append gives the vertices, so that a mirrored part's
        // flares stay with its faces.
        var flip = new Vector3(placed.Mirrored ? -1 : 1, 1, 1);
        for (int i = 0; i < part.FlarePoints.Count; i++)
        {
            Vector3 point = place + Vector3.Transform(part.FlarePoints[i] * flip * size, turn);
            Vector3 direction = i < part.FlareDirections.Count ? part.FlareDirections[i] : Vector3.Forward;
            AddFlare(group, placed, point, turn, direction * flip, (i < part.FlareRadii.Count ? part.FlareRadii[i] : UsualFlareRadius) * size);
        }
    }

    void AddFlare(Group group, in FabricationObject placed, Vector3 point, Quaternion turn, Vector3 direction, float radius)
    {
        direction = Vector3.Transform(direction, turn);
        // Goes from the surface's space through the world to the car's, since a surface may be
        // turned against the car. A direction straight to the side counts as front.
        bool isAhead = Node.DirectionToLocal(group.Target.DirectionToWorld(direction)).Z >= 0;
        Flares flares = isAhead ? group.Front : group.Rear;
        // The part's faces are in the mesh by now, so a lamp beyond the limit only goes without a
        // flare.
        if (flares.Count >= MaxFlaresPerKind) return;
        int at = flares.Count++;
        (flares.Points[at], flares.Directions[at], flares.Colors[at]) = (point, direction, placed.LensColor);
        (flares.Radii[at], flares.Channels[at], flares.Levels[at]) = (radius, placed.Light, 0);
    }

    void ApplySignals()
    {
        if (!lights.IsAlive()) signals = new Vector4(1, 1, 0, 0);
        else
        {
            float headlights = Math.Max(lights.GetSignal(CarLightSignal.LowBeam), lights.GetSignal(CarLightSignal.HighBeam));
            // Signals become plain on or off: a brake signal of .3 gives 1, one of .001 gives 0.
            signals = new Vector4(1, headlights > Unlit ? 1 : 0, lights.GetSignal(CarLightSignal.Brake) > Unlit ? 1 : 0, 0);
        }
        foreach (Group group in groups)
        {
            SetLevels(group.Front);
            SetLevels(group.Rear);
        }
        PushProperties();
    }

    void SetLevels(Flares flares)
    {
        for (int i = 0; i < flares.Count; i++)
        {
            // Channel value 1 reads signals.X, so value 2 reads the headlights' level and gives
            // .45 while they are on.
            int channel = (int)flares.Channels[i] - 1;
            flares.Levels[i] = channel < 0 ? 0 : signals[channel] * FlareStrength;
        }
    }

    void PushProperties()
    {
        foreach (Group group in groups)
        {
            // The groups share one material, so colour and signals go into each renderer's own
            // block.
            group.Renderer.Block.Set(FabricationArt.PaintColorId, paintColor ?? Color.White);
            group.Renderer.Block.Set(FabricationArt.SignalsId, signals);
        }
    }
}
