/*
 * Binds a look to the car's lenses and undoes it again. Bind releases the previous binding, builds
 * a Program for each end, adds a Surface for each lens that qualifies, brings paired lenses to a
 * common scale and only then swaps materials. The surfaces list is shared with the code that plays
 * and draws: a lens in it counts as owned, and its Program tells which end drives it. An end or a
 * target lens that cannot take its animation stays stock, and the report says why.
 */
using System.Text;
using Vantor.Vehicle;

namespace Vantor.Car.Effects;

// Chooses the lenses that take an animation, and fits it to each.
public sealed partial class LightWeaveController
{
    /// <summary>What plays on one end of the car.</summary>
    sealed class Program(LightWeaveBitAnimation animation, int animationIndex, LightWeaveLibrary.Swatch swatch)
    {
        public readonly LightWeaveBitAnimation Animation = animation;
        public readonly int AnimationIndex = animationIndex;
        public readonly LightWeaveLibrary.Swatch Swatch = swatch;

        /// <summary>
        /// How much of each keyframe is lit, as a share of the fullest, and the middle of that; not a number if nothing is.
        /// </summary>
        public readonly (float Energy, Vector2 Centre)[] Keyframes = Measure(animation);
        /// <summary>
        /// Tick shown last; ShowTime does nothing while the clock is still on it.
        /// </summary>
        public long LastTick = NoTick;

        /// <summary>
        /// Divides each keyframe's count of lit cells by the largest count, so 10, 40 and 0 cells
        /// give energies 0.25, 1 and 0. The divisor is at least 1, which keeps the energy of a
        /// wholly dark animation at 0. The centre is in picture cells with y downwards; for a dark
        /// keyframe it is zero divided by zero, the not-a-number that OverrideFlare tests for.
        /// </summary>
        static (float, Vector2)[] Measure(LightWeaveBitAnimation animation)
        {
            Vector2[] LitIn(int keyframe) => [.. Enumerable.Range(0, animation.Width * animation.Height)
                .Select(cell => Math.DivRem(cell, animation.Width))
                .Where(cell => animation.Bit(keyframe, cell.Remainder, cell.Quotient))
                .Select(cell => new Vector2(cell.Remainder, cell.Quotient))];

            Vector2[][] lit = [.. Enumerable.Range(0, animation.KeyframeCount).Select(LitIn)];
            float most = Math.Max(1, lit.Max(cells => cells.Length));
            return [.. lit.Select(cells => (cells.Length / most, cells.Aggregate(Vector2.Zero, Vector2.Add) / cells.Length))];
        }
    }

    /// <summary>One lens that takes part.</summary>
    sealed class Surface(CarLightIsland island, Renderer renderer, Program program)
    {
        public readonly CarLightIsland Island = island;
        public readonly Renderer Renderer = renderer;
        /// <summary>
        /// Read when the surface is made, before TakeOverLenses changes the renderer. ReleaseLenses
        /// and RestoreStockOnCopy put it back.
        /// </summary>
        public readonly Material? StockMaterial = renderer.Material;
        public readonly Program Program = program;
        public readonly bool HostsBrake = Hosts(island, CarLightSignal.Brake), HostsTurn = Hosts(island, CarLightSignal.Turn);
        public readonly bool HostsReverse = Hosts(island, CarLightSignal.Reverse);
        public bool FlipX, FlipY;
        public LightWeaveFit Fit;

        /// <summary>The flares that follow the picture: one for each lamp of a pair.</summary>
        public CarLightGlowView[] LeadFlares;
        /// <summary>
        /// Last place found for the flare, in the renderer's space. It outlasts dark keyframes,
        /// which have no middle of their own.
        /// </summary>
        public Vector3? FlarePoint;
        /// <summary>
        /// Keyframe is -1 until the first ShowTick, and the drawing methods skip the lens until
        /// then. Travel is the present slide in lattice cells.
        /// </summary>
        public int Keyframe = -1, Travel;

        public LightWeaveSurface Lattice => Island.lightWeave;

        /// <summary>
        /// Ticks by which this lens runs behind the clock. The switch binds tighter than the
        /// multiplication, so a delay of 2 and a leftToRightOrder of 3 give 6.
        /// </summary>
        public int SyncOffset => Program.Animation.SyncDelayTicks * Program.Animation.SyncMode switch
        {
            LightWeaveSyncMode.Cascade => Lattice.leftToRightOrder,
            LightWeaveSyncMode.MirroredPairs => Lattice.mirrorBand,
            _ => 0,
        };

        public void FitWithin(int maxScale) => Fit = LightWeaveFitter.Fit(Program.Animation, Lattice, maxScale, FlipX, FlipY);
    }

    static bool Hosts(CarLightIsland island, CarLightSignal signal) => island.baseSignal == signal
        || island.zones?.Exists(zone => zone?.signal == signal) == true
        || island.glowShapes?.Exists(shape => shape?.signal == signal) == true;

    // Tail lamps are brake lamps that keep a standby glow.
    static bool IsTarget(CarLightIsland island) => Hosts(island, CarLightSignal.Position) || (island.location == CarLightLocation.Front
        ? Hosts(island, CarLightSignal.LowBeam) || Hosts(island, CarLightSignal.DaytimeRunning)
        : island.glowShapes?.Exists(shape => shape is { signal: CarLightSignal.Brake, standbyEmission: > 0 }) == true);

    string Bind(CarLightController car, LightWeaveCustomization customization)
    {
        // Has to come first: surfaces read their stock material from the renderers, and a second
        // Bind would otherwise record the lens material as stock.
        Unbind();
        (lights, Look, library) = (car, customization, LightWeaveLibrary.Shared!);
        lights.AttachLightWeave(this);
        if (library is not { IsReady: true }) return " stock (LightWeave library or atlas missing)";
        if (car.Profile is not { IsMigrated: true }) return " stock (no migrated light profile)";

        var report = new StringBuilder();
        (front, rear) = (BuildProgram(customization.Front, headlights: true, report), BuildProgram(customization.Rear, false, report));
        Node vehicle = car.Node.FindInParents<CarController_V2>()?.Node ?? car.Node;
        (headGlow, rearGlow) = (vehicle.FindInChildren<HeadLightGlowController>(), vehicle.FindInChildren<RearLightGlowController>());
        foreach (var island in car.Profile.Islands.OfType<CarLightIsland>()) AddSurface(island, report);
        // Pairs are matched before any material changes, because matching can bring a lens down to
        // scale 0, which TakeOverLenses then drops.
        MatchPairs();
        TakeOverLenses(report);
        if (BoundCount == 0) return report + " -> stock";

        // Gives the lenses their first keyframe, without which ApplyAll would get no lens
        // properties from them.
        Advance(Time.Now);
        // A component that is not running is registered later, by OnEnable.
        if (IsRunning) LightWeaveTicker.Register(this);
        lights.ApplyAll();
        return report.ToString();
    }

    /// <summary>
    /// Lenses are released before the final ApplyAll, so that redraw finds none owned. The fade is
    /// left alone and carries over to the next binding.
    /// </summary>
    void Unbind()
    {
        ReleaseLenses();
        front = null;
        rear = null;
        Look = LightWeaveCustomization.Stock;
        frozen = false;
        // ApplyGlowShells returns early once no lens is bound, so the glows must be brought back
        // to full here.
        headGlow.OrNull()?.SetLightWeaveScale(1);
        rearGlow.OrNull()?.SetLightWeaveScale(1);
        lights.OrNull()?.ApplyAll();
    }

    void ReleaseLenses()
    {
        LightWeaveTicker.Unregister(this);
        foreach (var surface in surfaces)
        {
            surface.Renderer.OrNull()?.Material = surface.StockMaterial;
            foreach (var flare in surface.LeadFlares) flare.ClearFlareOffset();
        }
        surfaces.Clear();
    }

    /// <summary>
    /// Null means the end stays stock: silently if nothing is selected, with a reason in the report
    /// if the animation or colour is unknown. An empty colour id is replaced by the end's default
    /// before the lookup.
    /// </summary>
    Program? BuildProgram(LightWeaveSelection selection, bool headlights, StringBuilder report)
    {
        if (selection.IsStock) return null;
        report.Append(headlights ? " | front" : " | rear");
        int index = library.FindAnimation(selection.AnimationId);
        string colour = selection.ColorId.Length > 0 ? selection.ColorId : LightWeaveLibrary.DefaultColor(headlights);
        if (!library.TryGetSwatch(colour, out var swatch) || index < 0)
        {
            report.Append(index < 0 ? $": stock, unknown animation {selection.AnimationId}" : $": stock, unknown colour {colour}");
            return null;
        }
        report.Append($" {selection.AnimationId} {swatch.id}");
        return new Program(library.Animations[index], index, swatch);
    }

    void AddSurface(CarLightIsland island, StringBuilder report)
    {
        // Any location other than Rear takes the front program.
        bool atRear = island.location == CarLightLocation.Rear;
        if ((atRear ? rear : front) is not { } program || !IsTarget(island)) return;
        var renderer = Node.FindAllInChildren<CarLightPart>().Find(part => part.IslandId == island.id)?.AssemblyRenderer;
        if (renderer == null || island.lightWeave is not { IsValid: true } lattice)
        {
            report.Append($" | {island.displayName}: stock, {(renderer == null ? "no renderer" : "no LightWeave bake")}");
            return;
        }

        // Index of the first shape that makes a flare. Its views become the lead flares;
        // OverrideFlare dims the island's other views.
        int lead = island.glowShapes?.FindIndex(shape => shape?.createFlare == true) ?? -1;
        // Flips are judged as seen by someone facing that end: the viewer's right is the car's
        // right at the rear, but its left at the front. A headlamp whose chartRight points to the
        // car's right gives a dot product of -1, so FlipX is set.
        surfaces.Add(new Surface(island, renderer, program)
        {
            FlipX = Vector3.Dot(atRear ? Node.Right : -Node.Right, renderer.Node.DirectionToWorld(lattice.chartRight)) < 0,
            FlipY = Vector3.Dot(Node.Up, renderer.Node.DirectionToWorld(lattice.chartUp)) < 0,
            LeadFlares =
                [.. Node.FindAllInChildren<CarLightGlowView>().Where(view => view.IslandId == island.id && view.ShapeIndex == lead)],
        });
        // No cap yet; MatchPairs lowers the scale once all lenses are known.
        surfaces[^1].FitWithin(int.MaxValue);
    }

    /// <summary>Both lamps of a pair show the picture at one size.</summary>
    void MatchPairs()
    {
        foreach (var band in surfaces.GroupBy(surface => (surface.Island.location, surface.Lattice.mirrorBand)))
        {
            // One lamp that does not fit has scale 0, and refitting its partners within 0 fails
            // too, so the whole band goes stock together.
            int smallest = band.Min(surface => surface.Fit.scale);
            foreach (var surface in band.Where(surface => surface.Fit.scale > smallest)) surface.FitWithin(smallest);
        }
    }

    void TakeOverLenses(StringBuilder report)
    {
        // Runs backwards so that RemoveAt does not shift lenses still to be visited; the report
        // therefore lists them in reverse.
        for (int i = surfaces.Count - 1; i >= 0; i--)
        {
            var surface = surfaces[i];
            report.Append($" | {surface.Island.displayName}: {surface.Lattice.columns}x{surface.Lattice.rows}");
            if (surface.Fit.scale < 1)
            {
                report.Append(" stock, does not fit");
                surfaces.RemoveAt(i);
                continue;
            }
            report.Append($" K={surface.Fit.scale}");
            report.Append(surface.FlipX ? (surface.FlipY ? " turned" : " mirrored") : surface.FlipY ? " flipped" : "");
            if (surface.Program.Animation.HasMotion) report.Append($" travel {surface.Fit.minTravel}..{surface.Fit.maxTravel}");
            surface.Renderer.Material = library.LensMaterial;
        }
    }
}
