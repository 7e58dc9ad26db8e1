using static Vantor.Engine.Maths;

namespace Vantor.AI;

// A cursor is the sample that something has last passed.
public sealed partial class BotRoadGeometry
{
    public readonly record struct Frame(
        Vector3 Centre, Vector3 Forward, Vector3 Right, float HalfLeft, float HalfRight, float RacingLine, float TurnRate);

    const int MostStepsForward = 8, MostStepsBack = 4;

    public int Wrap(int index) => (uint)index < (uint)Count ? index : Loop ? Maths.Wrap(index, Count) : Clamp(index, 0, Count - 1);

    public int IndexAtDistance(float distance) => Wrap(RoundToInt(OnRoad(distance) / Step));

    public float DistanceAt(int index) => MathF.Min(Length, Step * Wrap(index));

    /// <summary>Metres from one road distance to another; on a loop, the shorter way round.</summary>
    public float Ahead(float from, float to)
    {
        float metres = to - from;
        return Loop ? metres - Length * MathF.Round(metres / Length) : metres;
    }

    public float ProgressAt(Vector3 point, int cursor)
    {
        cursor = Wrap(cursor);
        float distance = DistanceAt(cursor) + Vector3.Dot(point - Position[cursor], Forward[cursor]);
        return Loop ? Repeat(distance, Length) : MathF.Max(0f, distance);
    }

    /// <summary>An open road runs straight on beyond its end.</summary>
    public Frame FrameAtDistance(float distance)
    {
        float along = OnRoad(distance);
        int from = Math.Min((int)(along / Step), Count - 1), to = Wrap(from + 1);
        float share = InverseLerp(DistanceAt(from), to == 0 ? Length : DistanceAt(to), along);
        Vector3 forward = Vector3.Lerp(Forward[from], Forward[to], share).Normalized();
        float beyond = Loop ? 0f : MathF.Max(0f, distance - Length);
        return new Frame(
            Vector3.Lerp(Position[from], Position[to], share) + forward * beyond, forward, new Vector3(forward.Z, 0f, -forward.X),
            Lerp(HalfLeft[from], HalfLeft[to], share), Lerp(HalfRight[from], HalfRight[to], share),
            Lerp(RacingLine[from], RacingLine[to], share), Lerp(TurnRate[from], TurnRate[to], share));
    }

    public int Advance(Vector3 point, int cursor)
    {
        cursor = Wrap(cursor);
        for (int i = 0; i < MostStepsForward && HasPassed(point, Wrap(cursor + 1)); i++) cursor = Wrap(cursor + 1);
        for (int i = 0; i < MostStepsBack && !HasPassed(point, cursor); i++) cursor = Wrap(cursor - 1);
        return cursor;
    }

    // The samples' directions are level, so a point's height drops out of these.
    public float Lateral(Vector3 point, int index) => Vector3.Dot(point - Position[index], Right[index]);

    bool HasPassed(Vector3 point, int index) => Vector3.Dot(point - Position[index], Forward[index]) >= 0f;

    /// <summary>From a point to the nearer edge of the lane.</summary>
    public float Room(Vector3 point, int index)
    {
        float lateral = Lateral(point, index);
        return MathF.Min(HalfRight[index] - lateral, HalfLeft[index] + lateral);
    }

    /// <summary>The mean bend ahead, in which the near road counts most.</summary>
    public float CurvatureWindow(int start, float metres)
    {
        int samples = Math.Max(2, CeilToInt(metres / Step));
        (float sum, float weights) = (0f, 0f);
        for (int k = 1; k <= samples && (Loop || start + k < Count); k++)
        {
            float weight = 1f - SmoothStep((k - 0.5f) / samples);
            sum += weight * TurnRate[Wrap(start + k)];
            weights += weight;
        }
        return weights > 0f ? sum / weights : 0f;
    }

    /// <summary>
    /// Whoever steers at a point ahead turns in early and cuts the corner. Moved by this much, the point asks a car on the centre
    /// line for just the bend that it is in.
    /// </summary>
    public Vector3 ChordCorrection(float distance, Vector3 pointAhead)
    {
        float bend = BendAt(distance, out Frame before, out Frame after);
        Vector3 right = (before.Right + after.Right) / 2f, chord = (pointAhead - (before.Centre + after.Centre) / 2f).Flat;
        return right * (bend * chord.LengthSquared() / 2f - Vector3.Dot(chord, right));
    }

    /// <summary>In radians a metre, over a car's length. Single samples tremble.</summary>
    public float BendAt(float distance, out Frame before, out Frame after)
    {
        const float Span = 3f;
        (before, after) = (FrameAtDistance(distance - Span), FrameAtDistance(distance + Span));
        return Vector3.Dot(after.Forward, before.Right) / (2f * Span);
    }

    float OnRoad(float distance) => Loop ? Repeat(distance, Length) : Clamp(distance, 0f, Length);
}
