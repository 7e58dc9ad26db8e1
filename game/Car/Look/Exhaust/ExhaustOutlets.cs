namespace Vantor.Car.Look;

/// <summary>A design is modelled as one outlet, its mouth at the origin. This gives a car one at each of its exits.</summary>
static class ExhaustOutlets
{
    /// <summary>A design with a node of this name takes both corners of any car.</summary>
    const string PairMarker = "BothCorners";
    const string PortName = "Port";

    /// <summary>Half the width of a number plate, with a little room.</summary>
    const float PlateHalfWidth = 0.2f;

    /// <summary>The bore of an ordinary pipe, in metres. Wider ones smoke and burn more.</summary>
    const float UsualRadius = 0.036f;

    /// <summary>Adds the set of all their tips to the design, with a port in each.</summary>
    public static ExhaustTipSet? LayOut(Node design, ExhaustDefinition exhaust, ExhaustMount mount)
    {
        if (design.FindInChildren<ExhaustTipSet>() is { } authored) return authored;
        if (design.FindInChildren<MeshRenderer>() is not { } outlet) return null;

        // The coarsest car does without pipes under its bumper. Those that rise stay, or their flames would stand on the bare boot.
        Mesh[] near = PartModel.VersionsOf(outlet);
        Mesh?[] versions = [.. near, Rises(exhaust) ? near[^1] : null];
        List<ExhaustTipSet.Tip> tips = [];
        bool takesCorners = design.Find(PairMarker) != null || CrossesPlate(exhaust, mount);
        foreach (var (index, exit) in (takesCorners ? mount.corners : mount.exits).Index())
        {
            Node seated = index == 0 ? outlet.Node : outlet.Node.Clone(design);
            (seated.Name, seated.LocalPosition) = (ExhaustTipSet.MufflerName, exit);
            mount.Node.FindInParents<CarDetail>()?.Add(seated.Get<MeshRenderer>(), versions);
            tips.AddRange(exhaust.tips.Select(tip => tip with { localPosition = tip.localPosition + exit }));
        }

        // The engine's sound knows "exhaust_organ" as ORGAN.
        string key = exhaust.Id.Replace("exhaust_", "").ToUpperInvariant();
        var set = design.Add<ExhaustTipSet>();
        set.Apply(key, exhaust.DisplayName, [.. tips], [.. tips.Select(tip => PortAt(tip, design))]);
        return set;
    }

    /// <summary>Whether its pipes would rise before the plate, from an exit in the middle of the bumper.</summary>
    static bool CrossesPlate(ExhaustDefinition exhaust, ExhaustMount mount) =>
        Rises(exhaust) && mount.exits.Any(exit => Math.Abs(mount.LocalPosition.X + exit.X) < PlateHalfWidth);

    static bool Rises(ExhaustDefinition exhaust) => exhaust.tips.Any(tip => tip.localDirection.Y > 0.5f);

    /// <summary>Its forward is the way the gas leaves, and its scale the pipe's size.</summary>
    static Node PortAt(ExhaustTipSet.Tip tip, Node design) => new(PortName, design)
    {
        Layer = design.Layer,
        LocalPosition = tip.localPosition,
        LocalRotation = Turn.Look(tip.localDirection),
        LocalScale = new Vector3(tip.radius / UsualRadius),
    };
}
