/*
 * Finds the tyre nodes of a car's wheels, dresses each axle in a generated mesh and sets it on the
 * rim. Refit does the work: Prepare collects the slots once, FitAxle measures an axle, Configure
 * builds the meshes of a Source if its inputs changed, and Mount and Show put them on the nodes.
 * Axles that come out equal share the front Source. With a CarDetail on the same node, that
 * component picks the mesh to draw; without one, the tyre's own view is enabled.
 */
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Makes a car's tyres to the measure of its rims and the player's choice. It works only when something is changed.</summary>
public sealed partial class CarTireVisuals : Component
{
    public const string SourceRootName = "TireSources";
    const string TwinSuffix = " Dual";

    sealed record Slot(WheelController Wheel, Node Tire, bool Front)
    {
        public Node? Twin => Tire.Parent?.Find(Tire.Name + TwinSuffix);
    }

    /// <summary>The mesh of an axle's tyres, and its lighter versions.</summary>
    sealed record Source(TireMeshSource Full, Mesh Near, Mesh Distant)
    {
        /// <summary>
        /// What the meshes were last built from, set only after a build succeeds, so a failed one
        /// is tried again at the next Refit.
        /// </summary>
        public (TireSpec, TireShape, TireAppearance, TireQuality)? BuiltFor { get; set; }

        public void DestroyMeshes()
        {
            Near.Destroy();
            Distant.Destroy();
        }
    }

    readonly List<Slot> slots = [];

    CarController_V2? car;
    Source frontSource, rearSource;
    Material? authoredMaterial;

    // A clone of the car makes its own tyres from these.
    [Authored] TireSettings settings = TireSettings.Default;
    [Authored] TireQuality quality = TireQuality.Low;
    [Authored] Material? material;
    [Authored] CarDefinition definition;
    [Authored] bool fitted;

    public TireSettings Settings => settings;
    public TireFitment Fitment { get; private set; }
    public TireFitment RearFitment { get; private set; }

    Material? ActiveMaterial => material ?? authoredMaterial;

    public TireFitment FitmentFor(bool front) => front ? Fitment : RearFitment;

    public void SetSettings(TireSettings value)
    {
        settings = value.Resolved();
        Refit();
    }

    public void SetQuality(TireQuality value)
    {
        if (value == quality) return;
        quality = value;
        Refit();
    }

    public void SetMaterial(Material? value)
    {
        if (value == material) return;
        material = value;
        frontSource?.Full.SetMaterial(ActiveMaterial);
        rearSource?.Full.SetMaterial(ActiveMaterial);
        Node.Get<CarDetail>()?.Refresh();
    }

    /// <summary>For after other rims or another stance. An axle that cannot be measured takes the other's tyres.</summary>
    public void Refit()
    {
        if (!Prepare()) return;
        // Has to come before FitAxle, which reads the definition; the saved one serves while the
        // car has none applied.
        definition = car!.AppliedDefinition ?? definition;
        AxleTire? front = FitAxle(front: true, dual: false), rear = FitAxle(front: false, definition?.dualRearTires == true);
        (front, rear) = (front ?? rear, rear ?? front);
        // Each axle has already stood in for the other, so null means that neither could be
        // measured, and the tyres stay as they were.
        if (front == null) return;

        (Fitment, RearFitment, fitted) = (front.Fitment, rear!.Fitment, true);
        bool shared = front.Spec == rear.Spec && Maths.Approximately(front.FitScale, rear.FitScale);
        Configure(frontSource ??= CreateSource("FrontTire"), front);
        if (!shared) Configure(rearSource ??= CreateSource("RearTire"), rear);
        foreach (var slot in slots)
        {
            if (slot.Front || shared) Mount(slot, front, frontSource, twinOffset: 0);
            else Mount(slot, rear, rearSource, rear.DualOffset);
        }
        if (!shared) return;
        // Mount has moved the rear wheels to the front source by now. With the field cleared, a
        // later Refit with unequal axles creates a new one.
        rearSource?.Full.Node.Retire();
        rearSource?.DestroyMeshes();
        rearSource = null!;
    }

    protected override void OnCreate()
    {
        if (fitted) Refit();
    }

    protected override void OnDestroy()
    {
        frontSource?.DestroyMeshes();
        rearSource?.DestroyMeshes();
    }

    bool Prepare()
    {
        // The wheels are searched once; later calls only tell whether any had a tyre. A wheel
        // without one gets no slot, so it is neither measured nor dressed.
        if (car != null || !Node.TryGet(out car)) return slots.Count > 0;
        foreach (var wheel in car.Wheels)
        {
            var tire = ArtOf(wheel).FirstOrDefault(art => WheelVisualApplicator.IsTireObject(art.Node));
            if (tire == null) continue;
            authoredMaterial ??= tire.Material;
            slots.Add(new Slot(wheel, tire.Node, CarWheelFitment.IsFrontWheel(car, wheel)));
        }
        return slots.Count > 0;
    }

    /// <summary>
    /// MeasureRim reads this too, so what is left out here cannot widen the measured rim.
    /// </summary>
    static IEnumerable<MeshRenderer> ArtOf(WheelController wheel) =>
        wheel.Anchor.FindAllInChildren<MeshRenderer>()
            .Where(art => art.Node.Name != WheelController.DistantArtName && !WheelController.IsUnderBrakePart(art.Node, wheel.Anchor));

    Source CreateSource(string name)
    {
        Node root = Node.Find(SourceRootName) ?? new Node(SourceRootName, Node);
        return new Source((root.Find(name) ?? new Node(name, root)).GetOrAdd<TireMeshSource>(), new Mesh(), new Mesh());
    }

    void Configure(Source source, AxleTire tire)
    {
        var compound = Settings.Compound;
        var shape = TireShape.Default with
        {
            TreadWidthRatio = compound.TreadWidthRatio,
            ShoulderHeightRatio = compound.ShoulderHeightRatio,
            ShoulderWidthRatio = compound.ShoulderWidthRatio,
            SidewallBulge = Maths.Clamp(compound.SidewallBulge, 0, 1.5f),
            CrownMm = Math.Min(compound.CrownMm, 8),
        };
        var appearance = TireAppearance.Default with
        {
            Design = (TireDesign)Math.Clamp(compound.Design, 0, (int)TireDesign.EmberSpec),
            TreadRepeats = Settings.TreadPitch,
            ReverseTread = compound.ReverseTread,
        };

        // Comes before the early return, since the material is not among the inputs that BuiltFor
        // compares.
        source.Full.SetMaterial(ActiveMaterial);
        if (source.BuiltFor == (tire.Spec, shape, appearance, quality)) return;
        if (!source.Full.TryConfigure(tire.Spec, shape, appearance, quality, out string? error))
        {
            Log.Warning($"[CarTireVisuals] '{Node.Name}' could not fit a tyre: {error}");
            return;
        }
        source.BuiltFor = (tire.Spec, shape, appearance, quality);
        CoarseTire.WriteNear(source.Full.SharedMesh, source.Near);
        CoarseTire.WriteDistant(source.Full.SharedMesh, source.Distant);
    }

    /// <summary>
    /// A positive offset makes a pair, one tyre at plus and one at minus that distance from the
    /// rim's middle; 0 switches off a twin left from before. On a rim 0.3 m wide, each twin is 0.3
    /// * 0.92 / 2 = 0.138 m wide and the offset is (0.3 - 0.138) / 2 = 0.081 m, which leaves 0.024
    /// m between them.
    /// </summary>
    void Mount(Slot slot, AxleTire tire, Source source, float twinOffset)
    {
        Show(slot.Tire, tire, source, twinOffset);
        slot.Twin?.Active = twinOffset > 0;
        if (twinOffset <= 0) return;
        Node twin = slot.Twin ?? new Node(slot.Tire.Name + TwinSuffix, slot.Tire.Parent) { Layer = slot.Tire.Layer };
        Show(twin, tire, source, -twinOffset);
    }

    void Show(Node node, AxleTire tire, Source source, float axialOffsetMetres)
    {
        var view = node.GetOrAdd<TireWheelView>();
        var detail = Node.Get<CarDetail>();

        // An enabled view would put the full mesh back whenever the car is shown again.
        view.Enabled = detail == null;
        view.SetSource(source.Full);
        // In the order of CarDetailLevel: Show, Race, Middle, and null for Far, where the tyre is
        // not drawn.
        detail?.Add(view.Renderer, [source.Full.SharedMesh, source.Near, source.Distant, null]);
        if (node.Parent is not { } parent) return;

        // Cancels both the parent's scale and the builder's. Under a parent at half size a metre
        // is 2 units; with a FitScale of 1.25 the node gets 2 / 1.25 = 1.6, and 1.25 * 1.6 * 0.5
        // is 1 again.
        var unitsPerMetre = new Vector3(UnitsPerMetre(Vector3.Right), UnitsPerMetre(Vector3.Up), UnitsPerMetre(Vector3.Forward));
        Vector3 scale = unitsPerMetre / tire.FitScale;
        if (Vector3.GreaterThanAll(scale, new Vector3(1e-5f))) node.LocalScale = scale;
        node.SetLocalPose(node.LocalPosition.WithX(tire.Fitment.AxialCentre + unitsPerMetre.X * axialOffsetMetres), Quaternion.Identity);

        // A parent axis squashed to nothing gives 0 instead of a division by zero, and the check
        // on the scale then leaves the node's own scale alone.
        float UnitsPerMetre(Vector3 axis) => parent.VectorToWorld(axis).Length() is > 1e-6f and var length ? 1 / length : 0;
    }
}
