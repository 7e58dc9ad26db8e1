using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

/// <summary>All triangles of one version of a car, in the car's own space unless a part says otherwise.</summary>
public sealed class CarGeometry
{
    // The tyre's wall stands this far proud of the arch's edge, or it would be hidden from the chase camera.
    const double TyrePoke = .016;

    public CarGeometry(CarText text, CarVersion version)
    {
        Body = new BodyShape(text);
        Cabin = new CabinShape(text, Body);
        Wheel = new Wheel(text, (float)Body.WheelRadius, version);
        Plates = [.. text.All("plate").Select(plate => new Plate(plate, Body))];
        Badges = [.. text.All("badge").Select(badge => new Badge(badge, Body, text))];
        Letters = [.. Badges.Select(badge => badge.BuildMesh(version))];
        PopUp = text.All("popup").Select(popUp => new PopUp(popUp, Body)).FirstOrDefault();
        var cutter = new Cutter(text, Body, Cabin, version);
        var skin = cutter.Run();
        (LampFrames, WindowFrame) = (cutter.LampFrames, cutter.WindowFrame);

        var fixedParts = BuildParts(text, version);
        if (version.IsNear) fixedParts.Add(new Interior(text, Body, Cabin, version).Build(skin));
        if (version.IsNear && PopUp != null) fixedParts.Add(PopUp.Gaps());
        FitSkin(new ThinnedSkin(skin.Faces), fixedParts, version);
        Underside = Undercarriage.Build(text, Body, version);
    }

    public BodyShape Body { get; }
    public CabinShape Cabin { get; }
    public Wheel Wheel { get; }
    public Plate[] Plates { get; }
    public Badge[] Badges { get; }

    /// <summary>Of each badge; null where this version goes without.</summary>
    public Mesh[] Letters { get; }
    public PopUp PopUp { get; }
    public Dictionary<CarStatement, ChartFrame> LampFrames { get; }
    public ChartFrame WindowFrame { get; }

    public CarMesh Shell { get; private set; }
    public Dictionary<CarStatement, CarMesh> Lenses { get; private set; }
    public CarMesh Spoiler { get; private set; }
    public CarMesh Exhaust { get; private set; } = new();
    public CarMesh Pods { get; private set; } = new();
    public CarMesh Underside { get; }
    public CarMesh Rim { get; private set; } = new();
    public CarMesh Tyre { get; private set; } = new();
    public CarMesh Brake { get; private set; } = new();
    public CarMesh DistantWheel { get; private set; } = new();

    public int TriangleCount => new[] { Shell, Spoiler, Exhaust, Pods }.Concat(Lenses.Values).Sum(mesh => mesh.TriangleCount)
        + 4 * (Rim.TriangleCount + Tyre.TriangleCount + Brake.TriangleCount + DistantWheel.TriangleCount)
        + 2 * GlowShell.Triangles + Plates.Length * Plate.Triangles;

    /// <summary>The middle of the right wheel under an arch.</summary>
    public Vector3 WheelCentre(Arch arch) =>
        new Point(Body.Flank(arch.Z, arch.Height).X + TyrePoke - Wheel.Width / 2, Body.WheelRadius, arch.Z);

    /// <summary>Builds the parts with renderers of their own, and returns those that join the shell.</summary>
    CarMesh BuildParts(CarText text, CarVersion version)
    {
        var parts = new Fittings(text, Body, Cabin, version).Build();
        var spoiler = new CarMesh();
        foreach (var wing in text.All("wing")) new Wings(Body, Cabin, version).Build(spoiler, wing);
        Spoiler = spoiler.BothSides();
        Pods = PopUp?.Pods() ?? Pods;
        if (version.IsFar)
        {
            DistantWheel = Wheel.Distant();
            return parts;
        }

        (Rim, Tyre, Exhaust) = (Wheel.Rim(), Wheel.Tyre(), Tailpipes.Build(text, Body, version));
        if (version.IsNear) Brake = Wheel.Brake();
        return parts;
    }

    /// <summary>Thins the skin until the whole car is within its version's triangles; walls and gaps shrink along with it.</summary>
    void FitSkin(ThinnedSkin skin, CarMesh fixedParts, CarVersion version)
    {
        const int leastTriangles = 300;
        const double sparedByEach = 2.4;    // a triangle of the skin, its mirror image, and their share of walls and gaps
        (Shell, Lenses) = (fixedParts, []);

        // On show, where there is plenty, raised letters come on top. So does the small engine code in every version.
        var names = Letters.Where((_, i) => !Badges[i].IsEngineCode);
        int letters = version.Level == CarDetailLevel.Race ? names.Sum(mesh => mesh.TriangleCount) : 0;
        int Excess() => TriangleCount + letters + (version.IsNear ? Undercarriage.Triangles : 0) - version.Triangles;
        for (int target = -Excess() / 2; ; target = skin.Count - 4 - (int)(Excess() / sparedByEach))
        {
            if (target < leastTriangles) throw new CarTextException(1, $"the {version.Level} version has too many parts");
            skin.ThinTo(target);
            (Shell, Lenses) = new SkinWriter(skin, Body, version).Write();
            Shell.Add(fixedParts);
            if (PopUp != null) Lenses[PopUp.Statement] = PopUp.Lenses();
            if (Excess() <= 0) return;
        }
    }
}
