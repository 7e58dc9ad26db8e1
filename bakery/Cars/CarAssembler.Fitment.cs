/*
 * Measures the finished body so that wheels, wings and exhausts from the shop sit on it.
 * AddFitment has to run after the lamps and the mounting points, because it looks up the
 * CarVisuals and the two mount nodes which those steps add. The spoiler seat becomes a grid of
 * points on the deck or the roof, and the exhaust mount gets exits, corners and a profile of the
 * tail.
 */
using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

// What lets the body sway, and parts from the shop fit.
public sealed partial class CarAssembler
{
    void AddFitment()
    {
        // The wheel's centre stays at the height of WheelRadius, so the arch height is the top of
        // the largest wheel: a radius of .32 and a stock scale of .8 give .4 and .72.
        float largest = (float)Body.WheelRadius / StanceTuning.StockWheelScale, arch = (float)Body.WheelRadius + largest;
        root.Add(new CarWheelFitment { frontMaxRadius = largest, rearMaxRadius = largest, frontArchHeight = arch, rearArchHeight = arch });
        root.Get<CarVisuals>().bodyController = bodyNode.Get<BodyController>();
        root.Add<WheelBlur>();
        root.Add<CarHangerMounts>();
        AddSpoilerSeat(bodyNode.Find(SpoilerVisualApplicator.MountName));
        AddExhaustMount(bodyNode.Find(ExhaustMount.AnchorName));
    }

    void AddSpoilerSeat(Node mount)
    {
        const float roofWingHeight = .62f, mostSweep = .12f;
        // AddMountingPoints puts a roof mount .1 ahead of D and a boot mount well behind it, so
        // the sign tells which was chosen.
        bool onRoof = mount.LocalPosition.Z > text['D'];
        IShell shell = onRoof ? Finest.Cabin : Body;
        double corner = onRoof ? CabinShape.RearPillar - .1 : Body.SAt(text['T'] + .4, Body.Shoulder + 1);
        Point Edge(double s) => shell.Top(shell.Brim(s));
        double halfWidth = Edge(corner).X - (onRoof ? .01 : .04);

        // Round a short tail's corners the ends of a lip would turn forwards like hooks.
        double turn = Profile.Root(corner, shell.Length, s => Edge(s).Z - Edge(shell.Length).Z - mostSweep);
        // At the turn the edge lies 12 cm ahead of the tail's middle, so the first row sweeps
        // forwards no further than that.
        halfWidth = Math.Min(halfWidth, Edge(turn).X);
        Vector3 DeckPoint(int index)
        {
            // Points run row by row from the middle outwards: with 5 columns, index 7 is row 1,
            // column 2, at half of halfWidth.
            var (row, column) = Math.DivRem(index, SpoilerSeat.Columns);
            double x = halfWidth * column / (SpoilerSeat.Columns - 1);
            Point edge = Edge(column == 0 ? shell.Length : Profile.Root(corner, shell.Length, s => Edge(s).X - x));
            double z = edge.Z + row * SpoilerSeat.RowStep;
            // Row 0 is the edge itself; later rows step forwards from it and are laid on the
            // surface.
            return row == 0 ? edge : onRoof ? Finest.Cabin.Top(new Point(x, 0, z)) : Body.Deck(x, z);
        }

        var seat = mount.Add(new SpoilerSeat { heightScale = onRoof ? roofWingHeight : 1 });
        seat.deck = [.. Enumerable.Range(0, SpoilerSeat.Rows * SpoilerSeat.Columns).Select(i => DeckPoint(i) - mount.LocalPosition)];
        mount.Layer = BodyController.LitLayer;
        foreach (string wing in Assets.PathsIn("Spoilers").Select(Path.GetFileName).Except([SpoilerVisualApplicator.StockName]))
            _ = new Node(wing, mount) { Active = false };
    }

    /// <summary>The pipes of the text become one exit on each side that has any, or one in the middle.</summary>
    void AddExhaustMount(Node anchor)
    {
        const double middle = .15, leastCorner = .44, protrusion = .055, pipeRadius = .04;
        Vector3 Exit(double x, double y) =>
            new Point(x, y, Body.Face(End.Rear, Math.Max(Math.Abs(x) - pipeRadius, 0), y + pipeRadius).Z - protrusion);

        // Pipes at .4 and .5 share a sign and merge into one exit at .45, at the height of the
        // lower. Those within .15 of the middle form a group of their own, which can exist beside
        // the side groups. Without pipes there is one exit, at .44 on the right.
        Vector3[] exits = [.. text.All("exhaust").SelectMany(exhaust => exhaust.Points())
            .GroupBy(point => Math.Abs(point[0]) < middle ? 0 : Math.Sign(point[0]))
            .Select(side => Exit(side.Average(point => point[0]), side.Min(point => point[1])))
            .DefaultIfEmpty(Exit(leastCorner, anchor.LocalPosition.Y))];
        // A middle exit still gets corners .44 out on both sides.
        double corner = Math.Max(Math.Abs(exits[0].X), leastCorner);
        var mount = root.Add<ExhaustMount>();
        mount.exits = [.. exits.Select(exit => exit - anchor.LocalPosition)];
        mount.corners = [Exit(corner, exits[0].Y) - anchor.LocalPosition, Exit(-corner, exits[0].Y) - anchor.LocalPosition];
        anchor.Layer = BodyController.LitLayer;
        mount.ResolveAnchor();
        WriteRearProfile(mount, edge: exits[0].Y + pipeRadius + ExhaustSeat.EdgeClearance, proud: protrusion - ExhaustSeat.TipProtrusion);
    }

    /// <summary>The edge is that of the opening which the text's own pipes leave by.</summary>
    void WriteRearProfile(ExhaustMount mount, double edge, double proud)
    {
        const float cornerWidth = .1f;
        float halfWidth = BodyBox().Extents.X - cornerWidth;
        float[] across = [.. Enumerable.Range(0, ExhaustMount.ProfileSamples).Select(i => Math.Abs(ExhaustMount.ProfileX(i)))];
        // NaN marks samples in the outer 10 cm of the body or beyond it, in both arrays alike. The
        // depths stay in body space, unlike the exits, which are relative to the anchor.
        mount.SetRearProfile(
            [.. across.Select(x => x < halfWidth ? (float)(Body.Face(End.Rear, x, edge).Z - proud) : float.NaN)],
            [.. across.Select(x => x < halfWidth ? (float)edge : float.NaN)]);
    }
}
