/*
 * Turns the block and tube statements of a car's text into geometry. Build reads a statement,
 * repeats it along its step and passes the copies to Block or Tube, which append to the mesh they
 * are given and keep no state between calls. Undercarriage also calls Tube directly, for its
 * exhaust pipe.
 */
namespace Vantor.Bakery.Cars;

/// <summary>Blocks and tubes that stand where the text puts them: a truck's bed, chassis and guards, a rack, a roll hoop.</summary>
public static class Framework
{
    public static void Build(CarMesh half, CarText text, CarVersion version)
    {
        foreach (var statement in text.All("block", "tube"))
        {
            var finish = statement.FinishNamed(statement.Word(0));
            var points = statement.Points();
            if (points.Count < 2 || points.Any(point => point.Length != 3))
                throw statement.Error($"a {statement.Key} needs two points or more, such as .2,.5,R");

            double[] step = statement.Numbers("step", 0, 0, 0);
            // Copy 0 stands unshifted, so times 3 with a step of .4 gives shifts of 0, .4 and .8.
            // With times 0 nothing is built.
            for (int copy = 0; copy < statement.Number("times", 1); copy++)
            {
                var shift = new Point(step[0], step[1], step[2]) * copy;
                Vector3[] places = [.. points.Select(point => new Point(point[0], point[1], point[2]) + shift)];
                // A block takes the first two points as opposite corners and ignores further ones;
                // a tube runs through them all. Far cars keep their blocks and lose their tubes.
                if (statement.Key == "block") Block(half, places[0], places[1], (float)statement.Number("r", 0), finish, version);
                else if (!version.IsFar) Tube(half, places, (float)statement.Number("radius", .02), finish, version);
            }
        }
    }

    static void Block(CarMesh half, Vector3 corner, Vector3 opposite, float bevel, Finish finish, CarVersion version)
    {
        Vector3 min = Vector3.Min(corner, opposite), max = Vector3.Max(corner, opposite), size = max - min;
        float largestFace = Math.Max(size.X * size.Y, Math.Max(size.Y, size.X) * size.Z);
        if (largestFace < version.SmallestCut * version.SmallestCut) return;
        if (bevel == 0 || !version.IsNear)
        {
            half.Box(min, max, finish);
            return;
        }

        // An octagon across the block at x. With a bevel of .05, inset 0 gives corner cuts of .05,
        // and inset .05 gives the smaller end face with cuts of .01.
        Vector3[] Section(float x, float inset)
        {
            float low = min.Y + inset, high = max.Y - inset, back = min.Z + inset, front = max.Z - inset, cut = bevel - inset * .8f;
            return [new(x, low, back + cut), new(x, low + cut, back), new(x, high - cut, back), new(x, high, back + cut),
                new(x, high, front - cut), new(x, high - cut, front), new(x, low + cut, front), new(x, low, front - cut)];
        }
        // A block that begins on the middle plane keeps its full section there, so that it meets
        // its mirror image without a groove.
        Vector3[][] inner = min.X == 0 ? [Section(0, 0)] : [Section(min.X, bevel), Section(min.X + bevel, 0)];
        half.Loft([.. inner, Section(max.X - bevel, 0), Section(max.X, bevel)], finish);
    }

    public static void Tube(CarMesh half, Vector3[] path, float radius, Finish finish, CarVersion version)
    {
        var across = Vector3.One;
        var sections = new Vector3[path.Length][];
        for (int i = 0; i < path.Length; i++)
        {
            var before = (path[i] - path[Math.Max(i - 1, 0)]).Normalized();
            // Between two segments this is their bisector. At either end one difference is zero,
            // and the other segment alone gives the direction.
            var along = (before + (path[Math.Min(i + 1, path.Length - 1)] - path[i]).Normalized()).Normalized();

            // Each section is turned as little as possible from the last, or the tube would twist.
            across = (across - along * Vector3.Dot(across, along)).Normalized();
            var up = Vector3.Cross(along, across);
            sections[i] = [.. CarMesh.Ring(0, radius, version.Steps(6, 4)).Select(point => path[i] + across * point.Y + up * point.Z)];
        }
        half.Loft(sections, finish);
    }
}
