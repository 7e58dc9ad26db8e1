/*
 * Turns each surface's keyframe, travel and fit into what the lamps show. The light controller
 * calls in here during a redraw, after ShowTick has set the keyframe; a lens still at -1 is left
 * as it is. Two factors steer everything: WeightOf, which yields the lens to a blinker or
 * reversing lamp, and BrakeOf, which blends in the brake look. Lens, flares and glow shells use
 * the same two, so they change over together.
 */
namespace Vantor.Car.Effects;

// What the light controller asks for whenever it redraws: the lenses' values, the flares and the glows.
public sealed partial class LightWeaveController
{
    const float FlareFloor = 0.05f, FlareSpan = 0.25f;
    const float BrakeBoost = 1.6f, BrakeFlare = 0.6f, BrakeShell = 0.04f, BrakeFillFrom = 0.4f, BrakeFillFull = 0.95f;

    static readonly ShaderId GridId = "_LWGrid", PlacementId = "_LWPlacement", FrameId = "_LWFrame", FrameSizeId = "_LWFrameSize";
    static readonly ShaderId ColorId = "_LWColor", LevelsId = "_LWLevels";

    bool ILightWeave.IsBound(CarLightIsland island) => Owns(island);

    public void AppendLensProperties(CarLightIsland island, PropertyBlock block)
    {
        if (SurfaceOf(island) is not { Keyframe: >= 0, Program: var program, Lattice: var lattice, Fit: var fit } surface) return;
        var size = new Vector2(program.Animation.Width, program.Animation.Height);
        var texel = Vector2.One / new Vector2(library.Atlas.Width, library.Atlas.Height);
        var flip = new Vector2(surface.FlipX ? 1 : 0, surface.FlipY ? 1 : 0);
        Int2 origin = library.KeyframeOrigin(program.AnimationIndex, surface.Keyframe);
        // A flipped axis starts at the keyframe's far edge and steps backwards: with origin 32 and
        // width 16, the corner lies at texel 48 and the step is -1 texel.
        Vector2 corner = texel * (new Vector2(origin.X, origin.Y) + size * flip), step = texel * (Vector2.One - 2 * flip);
        // Full braking multiplies the strength by 1.6. The position signal is a factor too, so at
        // 0 the picture's colour is black.
        float brake = BrakeOf(surface), strength = fade * lights.GetSignal(CarLightSignal.Position) * Maths.Lerp(1, BrakeBoost, brake);
        float passive = island.location == CarLightLocation.Rear ? library.PassiveLevel : library.FrontPassiveLevel;

        block.Set(GridId, new Vector4(lattice.originUv, lattice.cellUv.X, lattice.cellUv.Y));
        block.Set(PlacementId, new Vector4(fit.baseCellX + surface.Travel, fit.baseCellY, fit.scale, lattice.pitchMeters));
        block.Set(FrameId, new Vector4(corner, step.X, step.Y));
        block.Set(FrameSizeId, new Vector4(size, lattice.columns, lattice.rows));
        // The fourth component is not opacity of the swatch but the weight of the picture against
        // the stock signals.
        block.Set(ColorId, new Vector4(program.Swatch.color.Rgb * (program.Swatch.intensity * strength), WeightOf(surface)));
        block.Set(LevelsId, new Vector3(library.UnlitLevel, passive, brake));
    }

    /// <summary>The lead flare takes the picture's colour and follows its middle; the others go out.</summary>
    public void OverrideFlare(CarLightIsland island, CarLightGlowView view, ref Color color, ref float scale)
    {
        if (SurfaceOf(island) is not { Keyframe: >= 0 } surface) return;
        float weight = WeightOf(surface), brake = BrakeOf(surface);
        if (Array.IndexOf(surface.LeadFlares, view) < 0)
        {
            // Out at weight 1, back to full scale when a blinker or reversing lamp has taken over.
            scale *= 1 - weight;
            return;
        }

        var (energy, centre) = surface.Program.Keyframes[surface.Keyframe];
        color = Color.Lerp(color, surface.Program.Swatch.color, weight);
        // With weight and fade at 1 and no brake, a dark keyframe gives 0.05 and the fullest 0.3;
        // full braking gives 0.6 whatever the keyframe.
        scale *= Maths.Lerp(1, Maths.Lerp(energy * FlareSpan + FlareFloor, BrakeFlare, brake) * fade, weight);
        // A dark keyframe has no middle, so the flare keeps its last point instead of moving to an
        // invalid one.
        if (!float.IsNaN(centre.X) && surface.Lattice.HasSurfaceMap) surface.FlarePoint = PointOnLens(surface, centre);
        if (surface.FlarePoint is not { } point) return;

        // One lattice serves both lamps of a pair, and maps the right one.
        if (surface.LeadFlares.Length > 1) point.X = MathF.CopySign(point.X, surface.Renderer.Node.PointToLocal(view.Node.Position).X);
        // The offset shrinks to nothing as the brake or a blinker takes over, which returns the
        // flare to its usual place.
        view.SetFlareOffset(view.Node.PointToLocal(surface.Renderer.Node.PointToWorld(point)) * (weight * (1 - brake)));
    }

    /// <summary>The glow over a lamp would drown its picture.</summary>
    public void ApplyGlowShells()
    {
        if (BoundCount == 0) return;
        headGlow.OrNull()?.SetLightWeaveScale(ShellScale(front));
        rearGlow.OrNull()?.SetLightWeaveScale(ShellScale(rear));
    }

    /// <summary>
    /// Follows a picture position through flip, scale and travel to a point on the glass. It must
    /// agree with CanvasBit and the fit, or the flare drifts off the picture.
    /// </summary>
    static Vector3 PointOnLens(Surface surface, Vector2 pictureCell)
    {
        var animation = surface.Program.Animation;
        // Half a cell leads to the cell's middle: column 3 at scale 2, base 10 and travel 1 lands
        // at 3.5 * 2 + 11 = 18.
        Vector2 middle = pictureCell + new Vector2(0.5f);
        var canvas =
            new Vector2(surface.FlipX ? animation.Width - middle.X : middle.X, surface.FlipY ? middle.Y : animation.Height - middle.Y);
        Vector2 cell = canvas * surface.Fit.scale + new Vector2(surface.Fit.baseCellX + surface.Travel, surface.Fit.baseCellY);
        return surface.Lattice.SurfacePoint(surface.Lattice.originUv + surface.Lattice.cellUv * cell);
    }

    /// <summary>
    /// Averages over the end's lenses: 0 for a lens showing its picture, up to 0.04 under braking,
    /// 1 for one given back to a blinker. One lens of each extreme gives 0.5.
    /// </summary>
    float ShellScale(Program? end)
    {
        float sum = 0, count = 0;
        foreach (var surface in surfaces)
        {
            if (surface.Program != end || surface.Keyframe < 0) continue;
            (sum, count) = (sum + Maths.Lerp(1, BrakeShell * BrakeOf(surface), WeightOf(surface)), count + 1);
        }
        // An end without playing lenses, or without a program, keeps its full glow.
        return count > 0 ? sum / count : 1;
    }

    /// <summary>A blinker or a reversing lamp takes its lens back.</summary>
    float WeightOf(Surface surface) => 1 - Maths.Clamp01(Math.Max(
        surface.HostsTurn ? lights.GetSignal(CarLightSignal.Turn) : 0,
        surface.HostsReverse ? lights.GetSignal(CarLightSignal.Reverse) : 0));

    /// <summary>
    /// Ramps over brake signals from 0.4 to 0.95; lenses that host no brake stay at 0.
    /// </summary>
    float BrakeOf(Surface surface) =>
        surface.HostsBrake ? Maths.SmoothRamp(BrakeFillFrom, BrakeFillFull, lights.GetSignal(CarLightSignal.Brake)) : 0;
}
