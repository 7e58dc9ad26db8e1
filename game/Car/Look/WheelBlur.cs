namespace Vantor.Car.Look;

/// <summary>
/// Keeps fast wheels from strobing. Before a spoke could jump half way to its neighbour between two frames, the rim becomes a
/// smooth disc over which the ghosts of its spokes turn slowly, and the tyre loses its letters and cuts.
/// </summary>
public sealed class WheelBlur : Component
{
    // In spokes that pass each second.
    const float SharpestPace = 14, GhostPace = 9, DimmedPace = 45, FadedPace = 120;
    const float SharpestTyreRate = 300;    // degrees a second
    const float FirstContrast = 0.9f, LastContrast = 0.22f;

    /// <summary>What whirls past the eye throws back less light than the same metal at rest.</summary>
    const float WhirlingLight = 0.62f;

    static readonly ShaderId GhostsId = "_SpokeGhosts", SpinningId = "_Spinning";

    sealed class Wheel(MeshRenderer? rim, MeshRenderer[] tyres, bool isFront)
    {
        public readonly MeshRenderer? Rim = rim;
        public readonly MeshRenderer[] Tyres = tyres;
        public readonly bool IsFront = isFront;
        public SpunRim Spun;
        public float GhostTurns;
    }

    CarVisuals visuals;
    Wheel[] wheels = [];

    protected override int Order => HookOrder.Presentation + 1;

    protected override void OnFirstFrame()
    {
        visuals = Node.Get<CarVisuals>()!;
        wheels = [.. Node.FindAllInChildren<WheelController>().Select(wheel => new Wheel(
            WheelVisualApplicator.FindVisualTarget(wheel.Anchor).Get<MeshRenderer>(),
            [.. wheel.Anchor.FindAllInChildren<MeshRenderer>().Where(art => WheelVisualApplicator.IsTireObject(art.Node))],
            CarWheelFitment.IsFrontWheel(wheel.Car, wheel)))];
    }

    protected override void OnLateFrame()
    {
        if (Time.Frame <= 0) return;
        foreach (var wheel in wheels)
            Show(wheel, visuals.IsRunning ? Time.Scale * (wheel.IsFront ? visuals.FrontSpinRate : visuals.RearSpinRate) : 0);
    }

    protected override void OnDisable()
    {
        foreach (var wheel in wheels) Show(wheel, 0);
    }

    static void Show(Wheel wheel, float degreesPerSecond)
    {
        if (wheel.Rim is not { Mesh: { } mesh, ForcedOff: false } rim) return;
        foreach (var tyre in wheel.Tyres) tyre.Block.Set(SpinningId, Math.Abs(degreesPerSecond) > SharpestTyreRate ? 1 : 0);

        // The car's version or its rims may have changed.
        if (mesh != wheel.Spun?.Sharp && mesh != wheel.Spun?.Disc) wheel.Spun = SpunRim.Of(mesh);
        float pace = Math.Abs(degreesPerSecond) / 360 * wheel.Spun.Spokes;
        rim.Mesh = pace > SharpestPace ? wheel.Spun.Disc : wheel.Spun.Sharp;

        float direction = Maths.Sign(degreesPerSecond * rim.Node.LocalRotation.Right.X);
        wheel.GhostTurns = Maths.Repeat(wheel.GhostTurns + direction * GhostPace * Time.UnscaledFrame, 1);
        float contrast = Maths.Remap(pace, SharpestPace, FadedPace, FirstContrast, LastContrast);
        float light = Maths.Remap(pace, SharpestPace, DimmedPace, 1, WhirlingLight);
        rim.Block.Set(GhostsId, new Vector4(wheel.Spun.Spokes, wheel.GhostTurns * Maths.Tau, contrast, light));
    }
}
