using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Tools;

/// <summary>
/// What a person makes of the chase camera's picture: how the road bends where the car will soon be, and how far off its place the car
/// is. What the picture does not show he takes for the bend that he saw last.
/// </summary>
public sealed class Eyes(CarController_V2 car, Camera camera)
{
    const float LookAheadSeconds = 1f, NearestLook = 9f, Stride = 3f, PictureEdge = 0.03f;

    /// <summary>How far beside the road the view is still open, before a slope or a house stands in it.</summary>
    const float OpenVerge = 4f;

    /// <summary>A person lets the car wander until a wall is near. He holds his line like a damped spring of so many rad/s.</summary>
    const float LineFrequency = 1.1f, WallFrequency = 2f, LineDamping = 0.9f;

    /// <summary>Round another car he turns as hard as at this speed also when he is faster, or he would hardly move over. In m/s.</summary>
    const float CalmSpeed = 15f;

    readonly List<(Vector3 Point, float HalfWidth)> seen = [];
    float seenCurvature;

    /// <summary>True when the road a second ahead is outside the picture or behind a bend.</summary>
    public bool IsBlind { get; private set; }

    /// <param name="leadSeconds">How long his hands and the car need to answer.</param>
    /// <param name="lane">Metres right of the road's middle at which he wants to drive.</param>
    /// <param name="isPassing">The lane leads round another car.</param>
    /// <returns>The turn that keeps the car on the road, in rad/s to the right.</returns>
    public float NeededTurn(float leadSeconds, float lane, bool isPassing)
    {
        float speed = MathF.Max(car.ActualSpeed, 5f), lead = speed * leadSeconds;
        float visible = LookAhead(MathF.Max(speed * LookAheadSeconds, NearestLook));
        if (visible >= lead) seenCurvature = CurvatureAt(car.RoadDistance + lead);
        (float sine, float cosine) = MathF.SinCos(MathF.Abs(car.BodyDriftAngle) * Deg2Rad);
        float reach = car.BodyHalfLength * sine + car.BodyHalfWidth * MathF.Abs(cosine);
        float room = MathF.Max(car.Road.GetHalfWidthAtDistance(car.RoadDistance, car.LateralOffset) - reach, 1f);
        float nearWall = MathF.Abs(car.LateralOffset) / room;
        float frequency = Lerp(LineFrequency, WallFrequency, SmoothRamp(0.5f, 1f, nearWall));
        if (isPassing) frequency = MathF.Max(frequency, LineFrequency * MathF.Sqrt(MathF.Max(1f, speed / CalmSpeed)));
        float toLane = Square(frequency) * (lane - car.LateralOffset) - 2f * LineDamping * frequency * car.LateralSpeed;
        return speed * seenCurvature + toLane / speed;
    }

    float LookAhead(float reach)
    {
        seen.Clear();
        IsBlind = false;
        for (float ahead = Stride; ahead < reach + Stride; ahead += Stride)
        {
            float distance = car.Road.AdvanceRaceDistance(car.RoadDistance, ahead);
            if (!car.Road.GetPointAtDistance(distance, out var middle, out _, out _)) return reach;
            IsBlind = ahead > NearestLook && !IsInPicture(middle);
            if (IsBlind) return ahead - Stride;
            seen.Add((middle, car.Road.GetHalfWidthAtDistance(distance, 1f)));
        }
        return reach;
    }

    float CurvatureAt(float distance)
    {
        const float Window = 10f;
        car.Road.GetPointAtDistance(distance - Window / 2f, out _, out var before, out _);
        car.Road.GetPointAtDistance(distance + Window / 2f, out _, out var after, out _);
        return DeltaAngle(Turn.Heading(before), Turn.Heading(after)) * Deg2Rad / Window;
    }

    bool IsInPicture(Vector3 point)
    {
        Vector3 share = camera.WorldToViewport(point);
        if (share.Z <= 0f || share.X is < PictureEdge or > 1f - PictureEdge || share.Y is < 0f or > 1f) return false;
        Vector2 from = camera.Node.Position.XZ, sight = Vector2.Normalize(point.XZ - from);
        return seen.TrueForAll(near => MathF.Abs(Cross(near.Point.XZ - from, sight)) < near.HalfWidth + OpenVerge);

        static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
    }
}
