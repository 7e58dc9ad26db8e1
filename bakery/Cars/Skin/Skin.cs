namespace Vantor.Bakery.Cars;

/// <summary>A corner of the skin. It keeps its parameters, so that every new corner can be put on the true surface.</summary>
public sealed class SkinVertex(IShell shell, double s, double t, Point plan, bool onTop)
{
    public readonly IShell Shell = shell;
    public readonly double S = s, T = t;
    public readonly Point Plan = plan;
    public readonly Point Position = onTop ? shell.Top(plan) : shell.Wall(s, t);
    public readonly List<SkinFace> Faces = [];

    public bool IsOnCentreLine => Math.Abs(Position.X) < 1e-5;

    // The value of the field being cut along, worked out once per cut.
    internal double Value;
    internal int ValueOfCut;
}

public sealed class SkinFace(SkinVertex[] corners, Vector3[] normals, bool onTop, Region region)
{
    public readonly SkinVertex[] Corners = corners;
    public readonly Vector3[] Normals = normals;
    public readonly bool OnTop = onTop;
    public Region Region = region;

    /// <summary>The latest selection that holds this face; its halves join that one too.</summary>
    internal List<SkinFace> Selection;

    public IShell Shell => Corners[0].Shell;
    public Point Centre => (Corners[0].Position + Corners[1].Position + Corners[2].Position) * (1.0 / 3);
    public double T => (Corners[0].T + Corners[1].T + Corners[2].T) / 3;
}

/// <summary>
/// A fine net of triangles over the right half of a car, out of which panels, lamps and windows are cut. Cutting only ever splits
/// edges, so the net stays closed; the surplus triangles are thinned out afterwards.
/// </summary>
public sealed class Skin
{
    const double OnTheLine = 4e-5;

    int cuts;

    public List<SkinFace> Faces { get; } = [];

    public void Cover(IShell shell, double step, Region region)
    {
        double[] rows = shell.Rows(step);
        double[] columns = Profile.Divide(0, shell.Length, (int)(shell.Length / step));
        int spokeSteps = (int)(shell.Brim(shell.Length / 2).X / step / 1.4);
        var grid = columns.Select(s => Column(shell, s, rows, spokeSteps)).ToArray();
        for (int i = 0; i + 1 < grid.Length; i++)
        {
            for (int j = 0; j + 1 < grid[i].Length; j++)
            {
                var (a, b, c, d) = (grid[i][j], grid[i + 1][j], grid[i + 1][j + 1], grid[i][j + 1]);

                // At the ends of the spine three corners of a cell lie in one line, which must not become a triangle.
                SkinVertex[][] halves = i < grid.Length / 2 ? [[a, b, d], [b, c, d]] : [[a, b, c], [a, c, d]];
                foreach (var corners in halves) Add(new SkinFace(corners, new Vector3[3], j + 1 >= rows.Length, region));
            }
        }
    }

    /// <summary>Picks faces to cut. Only the latest selection keeps up with the cuts.</summary>
    public List<SkinFace> Select(Func<SkinFace, bool> wanted) => Select(Faces, wanted);

    public static List<SkinFace> Select(List<SkinFace> among, Func<SkinFace, bool> wanted)
    {
        var selection = among.Where(wanted).ToList();
        foreach (var face in selection) face.Selection = selection;
        return selection;
    }

    /// <summary>Divides the selected faces where the field passes through zero.</summary>
    public void Divide(List<SkinFace> selection, Func<SkinVertex, double> field, Func<SkinFace, bool> near = null)
    {
        cuts++;
        for (int i = 0; i < selection.Count; i++)
        {
            var face = selection[i];
            if (near != null && !near(face)) continue;
            for (int k = 0; k < 3; k++)
            {
                var (a, b) = (face.Corners[k], face.Corners[(k + 1) % 3]);
                if (ValueAt(a, field) * ValueAt(b, field) < 0) Split(a, b, field, selection);
            }
        }
    }

    /// <summary>Divides the faces and selects those on which the field is negative.</summary>
    public List<SkinFace> Inside(List<SkinFace> selection, Func<SkinVertex, double> field)
    {
        Divide(selection, field);
        return Select(selection, face => face.Corners.Sum(corner => ValueAt(corner, field)) < 0);
    }

    public void Remove(List<SkinFace> faces)
    {
        var gone = faces.ToHashSet();
        Faces.RemoveAll(gone.Contains);
        foreach (var corner in faces.SelectMany(face => face.Corners)) corner.Faces.RemoveAll(gone.Contains);
    }

    /// <summary>Takes the normals from the surface. Call it once every crease is cut; later cuts carry the normals along.</summary>
    public void Shade()
    {
        const float sameSurface = .992f;
        foreach (var vertex in Faces.SelectMany(face => face.Corners).Distinct())
        {
            var normals = vertex.Faces.Select(face => NormalInside(face, vertex)).ToArray();
            var groups = new int[normals.Length];
            var sums = new Vector3[normals.Length];
            for (int i = 0; i < normals.Length; i++)
            {
                int like = Array.FindIndex(normals, 0, i, other => Vector3.Dot(other, normals[i]) > sameSurface);
                groups[i] = like < 0 ? i : groups[like];
                sums[groups[i]] += vertex.IsOnCentreLine ? normals[i] with { X = 0 } : normals[i];
            }
            for (int i = 0; i < normals.Length; i++)
                vertex.Faces[i].Normals[Array.IndexOf(vertex.Faces[i].Corners, vertex)] = Vector3.Normalize(sums[groups[i]]);
        }
    }

    /// <summary>Up the wall, then on over the top to a spine on the centre line.</summary>
    static SkinVertex[] Column(IShell shell, double s, double[] rows, int spokeSteps)
    {
        var brim = shell.Brim(s);
        double front = shell.Brim(0).Z, back = shell.Brim(shell.Length).Z, margin = Math.Min(.5, (front - back) * .3);
        var spine = new Point(0, 0, double.Lerp(front - margin, back + margin, s / shell.Length));
        var wall = rows.Select(t => new SkinVertex(shell, s, t, brim, onTop: false));
        var inwards = Profile.Divide(0, 1, spokeSteps).Skip(1);
        return [.. wall, .. inwards.Select(way => new SkinVertex(shell, s, rows[^1] + way, Point.Lerp(brim, spine, way), onTop: true))];
    }

    // Looking a little way into the face keeps every crease along an edge sharp, without any bookkeeping.
    static Vector3 NormalInside(SkinFace face, SkinVertex vertex)
    {
        const double inwards = .03, tiny = 1e-7;
        var (shell, corners) = (vertex.Shell, face.Corners);
        if (face.OnTop)
        {
            var plan = Point.Lerp(vertex.Plan, (corners[0].Plan + corners[1].Plan + corners[2].Plan) * (1.0 / 3), inwards);
            var top = shell.Top(plan);
            return Point.Cross(shell.Top(plan + new Point(0, 0, tiny)) - top, shell.Top(plan + new Point(tiny, 0, 0)) - top).Unit;
        }
        double s = double.Lerp(vertex.S, (corners[0].S + corners[1].S + corners[2].S) / 3, inwards);
        double t = double.Lerp(vertex.T, face.T, inwards);
        var wall = shell.Wall(s, t);
        return Point.Cross(shell.Wall(s + tiny, t) - wall, shell.Wall(s, t + tiny) - wall).Unit;
    }

    double ValueAt(SkinVertex vertex, Func<SkinVertex, double> field)
    {
        if (vertex.ValueOfCut == cuts) return vertex.Value;
        double value = field(vertex);
        vertex.ValueOfCut = cuts;
        return vertex.Value = Math.Abs(value) < OnTheLine ? 0 : value;
    }

    void Split(SkinVertex a, SkinVertex b, Func<SkinVertex, double> field, List<SkinFace> selection)
    {
        var faces = a.Faces.FindAll(face => face.Corners.Contains(b));
        var (middle, share) = FindCrossing(a, b, field, faces.TrueForAll(face => face.OnTop));
        middle.ValueOfCut = cuts;
        foreach (var face in faces)
        {
            int atA = Array.IndexOf(face.Corners, a), atB = Array.IndexOf(face.Corners, b);
            var other = new SkinFace([.. face.Corners], [.. face.Normals], face.OnTop, face.Region) { Selection = face.Selection };
            face.Normals[atB] = other.Normals[atA] = Vector3.Lerp(face.Normals[atA], face.Normals[atB], (float)share);
            face.Corners[atB] = other.Corners[atA] = middle;
            b.Faces.Remove(face);
            middle.Faces.Add(face);
            Add(other);
            if (other.Selection == selection) selection.Add(other);
        }
    }

    static (SkinVertex Vertex, double Share) FindCrossing(SkinVertex a, SkinVertex b, Func<SkinVertex, double> field, bool onTop)
    {
        (double Share, double Value) low = (0, a.Value), high = (1, b.Value);
        for (int step = 0; ; step++)
        {
            double share = double.Lerp(low.Share, high.Share, low.Value / (low.Value - high.Value));
            double s = double.Lerp(a.S, b.S, share), t = double.Lerp(a.T, b.T, share);
            var vertex = new SkinVertex(a.Shell, s, t, Point.Lerp(a.Plan, b.Plan, share), onTop);
            double value = field(vertex);
            if (step == 6 || Math.Abs(value) < 1e-7) return (vertex, share);
            if (value * low.Value > 0) low = (share, value);
            else high = (share, value);
        }
    }

    void Add(SkinFace face)
    {
        Faces.Add(face);
        foreach (var corner in face.Corners) corner.Faces.Add(face);
    }
}
