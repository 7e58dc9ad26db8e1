using Cat = Vantor.Bakery.Levels.EdgeSpans.Cat;

namespace Vantor.Bakery.Levels;

// The natural ground beside the road, before anything is set into it.
public sealed partial class TerrainMesher
{
    // The shape class travels in the alpha of the vertex colour.
    public const byte ClassLevel = 32, ClassBank = 72, ClassDrop = 112, ClassCut = 152;
    public const byte ClassHill = 192, ClassValley = 224, ClassSculpt = 255;

    const float Present = 0.0001f;                  // the least weight at which an edge feature counts
    const float TuckIn = 0.15f, TuckUnder = 0.1f;   // the ground starts inside a wall, so that no crack opens between them
    const int BlendTaps = 11;

    /// <summary>The shape of the ground on one side of one station. Distances run outward from the centre line.</summary>
    public struct Profile
    {
        public Vector3 seat;                // where the ground leaves the roadside
        public float seatX, seatY, roadY;
        public float end;
        public float wUp, wDown, wLevel;    // shares of bank, drop and level ground
        public float rUp, rDown;            // rise of the bank, fall of the drop
        public float cutH, cutRun;          // the cut face
        public float flat;
        public float view, viewFrom;        // how far a view window is open, and from where past the seat
        public byte cls;
        public float faceW;
        public int faceT;
        public bool covers, onWall, clamped;

        public readonly bool HasFace => cutH > CuttingFace.MinHeight;
    }

    /// <summary>Metres of rise per metre of the steepest bank.</summary>
    float SteepestSlope => SlopeOf(look.maxSlope);

    public Profile SideProfile(in Station s, int side)
    {
        float wallWeight = spans.Weight(Cat.Wall, side, s.along);
        float cutWeight = MathF.Max(spans.Weight(Cat.Cutting, side, s.along) - wallWeight, 0);
        var seat = Seat(s, side, wallWeight, cutWeight);

        var p = new Profile { seat = seat, seatX = s.Lateral(side, seat), seatY = seat.Y, roadY = s.center.Y, flat = s.Flat(side) };
        p.end = ReachedToMidline(s, side, MathF.Max(s.EdgeOut(side) + wallGap, p.seatX + Shoulder + 0.5f));

        FaceProfile(s, side, wallWeight, cutWeight, ref p);
        (p.wUp, p.wDown, p.rUp, p.rDown) = Modes(s, side);
        p.wLevel = MathF.Max(1 - p.wUp - p.wDown, 0);
        p.view = ViewFactorAt(s.along, side);
        p.viewFrom = p.view > 0 ? PadBackPast(s, side, p) : 0;
        p.cls = p.cutH > 0.5f ? ClassCut : p.wUp > 0.5f ? ClassBank : p.wDown > 0.5f ? ClassDrop : ClassLevel;
        return p;
    }

    public float ProfileHeight(in Profile p, float x)
    {
        float pastSeat = x - p.seatX;
        if (pastSeat <= 0) return p.seatY;

        float height = p.seatY - MathF.Min(pastSeat / Shoulder, 1) * (1 - p.wUp) * look.shoulderDrop + FaceRise(p, pastSeat);

        float slopeStart = Shoulder + p.cutRun + p.flat;
        float onSlope = MathF.Max(pastSeat - slopeStart, 0);
        float steepest = SteepestSlope;
        height += p.rUp * p.wUp * Easing.OutQuad(onSlope / MathF.Max(look.bankWidth, 2 * p.rUp / steepest));
        height -= p.rDown * p.wDown * Easing.OutQuad(onSlope / MathF.Max(look.dropWidth, 2 * p.rDown / steepest));
        height -= p.wLevel * look.levelFall * Maths.Clamp01(onSlope / MathF.Max(p.end - p.seatX, 1));

        float inView = MathF.Max(pastSeat - MathF.Max(slopeStart, p.viewFrom), 0);
        return height - p.view * MathF.Min(look.viewDrop, look.viewFall * inView);
    }

    static float SlopeOf(float degrees) => MathF.Max(MathF.Tan(degrees * Maths.Deg2Rad), 0.05f);

    /// <summary>Where the ground tucks under the edge of the asphalt, which runs straight from station to station.</summary>
    Vector3 Lip(in Station s, int side)
    {
        const float tuck = 0.01f;       // where the asphalt has no vertex, rounding could part the two
        var (index, share) = run.Locate(s.along);
        if (share is < 0.001f or > 0.999f) return LipOf(s, side);
        return Vector3.Lerp(LipOf(stations[index], side), LipOf(stations[index + 1], side), share) - (s.Out(side) + Vector3.Up) * tuck;
    }

    Vector3 LipOf(in Station s, int side)
    {
        float outward = (road?.lipRun ?? 0.16f) + spans.Pad(side, s.along);
        float down = (road?.lipDepth ?? 0.12f) * spans.Lip(side, s.along);
        return s.Edge(side) + s.Out(side) * outward + Vector3.Down * down;
    }

    /// <summary>The crown of a wall, the back of a kerb, the face of a drop wall, or else the lip.</summary>
    Vector3 Seat(in Station s, int side, float wallWeight, float cutWeight)
    {
        Vector3 lip = Lip(s, side), outward = s.Out(side);
        if (edges == null) return lip;

        if (wallWeight > Present)
        {
            float height = wallWeight * MathF.Max(edges.WallHeightOr(s.Wall(side)), StructureSpans.MinWall(side, s.along));
            float setBack = wallWeight * edges.wallFootSetback + height * edges.wallBatter + edges.wallCap - TuckIn;
            var crown = s.Edge(side) + outward * setBack + Vector3.Up * (height - TuckUnder);
            return Vector3.Lerp(lip, crown, Maths.SmoothStep(4 * wallWeight));
        }
        if (cutWeight > Present)
        {
            var kerb = (outward * edges.GutterRun + Vector3.Up * edges.curbHeight) * spans.Weight(Cat.Gutter, side, s.along);
            return Vector3.Lerp(lip, s.Edge(side) + kerb, Maths.SmoothStep(4 * cutWeight));
        }

        float supportWeight = spans.Weight(Cat.Support, side, s.along);
        if (supportWeight <= Present) return lip;

        float drop = edges.SupportHeightOr(s.Drop(side));
        if (look.dropSeatDepth > 0) drop = MathF.Min(drop, look.dropSeatDepth);
        float bare = 1 - PadCover(s, side, lip);
        var foot = lip + (Vector3.Down + outward * edges.supportBatter) * (bare * supportWeight * drop);
        return foot + (Vector3.Up * TuckUnder - outward * TuckIn) * (bare * Maths.SmoothStep(4 * supportWeight));
    }

    /// <summary>The modes of the stations around, averaged, so that the ground never jumps from a bank to a drop.</summary>
    (float up, float down, float rUp, float rDown) Modes(in Station s, int side)
    {
        float window = MathF.Max(look.blendWindow, 0.5f), weights = 0;
        var sum = Vector4.Zero;
        for (int i = 0; i < BlendTaps; i++)
        {
            float offset = 2f * i / (BlendTaps - 1) - 1, weight = 1 - 0.9f * MathF.Abs(offset);
            sum += ModeAt(At(s.along + window * offset), side) * weight;
            weights += weight;
        }
        sum /= weights;
        return (sum.X, sum.Y, sum.Z, sum.W);
    }

    /// <summary>Bank share, drop share, rise and fall of one station.</summary>
    Vector4 ModeAt(in Station s, int side)
    {
        var heights = s.Rise(side) > 0.01f ? new Vector2(s.Rise(side)) : new Vector2(look.bankRise, look.dropFall);
        var shares = s.Ground(side) switch
        {
            GroundProfile.Level => Vector2.Zero,
            GroundProfile.BankUp => Vector2.UnitX,
            GroundProfile.DropAway => Vector2.UnitY,
            _ => SharesByEdge(side, s.along),
        };
        return new Vector4(shares, heights.X, heights.Y);
    }

    Vector2 SharesByEdge(int side, float along)
    {
        float up = MathF.Max(spans.Weight(Cat.Wall, side, along), spans.Weight(Cat.Cutting, side, along));
        return new Vector2(up, spans.Weight(Cat.Support, side, along) * (1 - up));
    }
}
