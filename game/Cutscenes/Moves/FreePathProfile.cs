namespace Vantor.Cutscenes;

/// <summary>The speed, time and slide angle at each point of a free path, as its bends and a car's grip allow.</summary>
sealed class FreePathProfile
{
    public const float TurnWindow = 3f;

    const float GripLateral = 3f, DriftLateral = 8f, Accelerate = 2.5f, DriftAccelerate = 4.5f, Brake = 4f;    // m/s²
    const float RoadArrivalSpeed = 12f, MaxPathSpeed = 30f;
    const float SlipFullTurn = 6f;    // degrees a metre at which the slide is whole
    const float SlipLag = 2.5f, SlipEdge = 0.2f;

    public readonly float[] Speeds, Times, Slides;

    readonly GroundPath path;

    public FreePathProfile(GroundPath path, CutsceneStep step)
    {
        this.path = path;
        int count = path.Points.Count;
        (Speeds, Times, Slides) = (new float[count], new float[count], new float[count]);
        bool sliding = step.SlipDegrees > 0f && step.SlipTo > step.SlipFrom;
        for (int i = 0; i < count; i++)
        {
            float s = path.Along[i], turn = TurnAt(s) / TurnWindow, curvature = Math.Abs(turn) * Maths.Deg2Rad;
            float grip = sliding && s / path.Length > step.SlipFrom ? DriftLateral : GripLateral;
            Speeds[i] = curvature > 0.0001f ? Math.Min(MathF.Sqrt(grip / curvature), MaxPathSpeed) : MaxPathSpeed;
            Slides[i] = sliding ? Maths.ClampSigned(turn / SlipFullTurn) * step.SlipDegrees : 0f;
        }
        LimitSpeeds(step, sliding ? DriftAccelerate : Accelerate);
        for (int i = 1; i < count; i++) Times[i] = Times[i - 1] + Segment(i) / Math.Max((Speeds[i - 1] + Speeds[i]) / 2f, 0.2f);
        if (sliding) ShapeSlides(step);
    }

    /// <summary>1 in a right bend, -1 in a left one, 0 where the path is straight.</summary>
    public float TurnSign(float s) => MathF.Sin(TurnAt(s) * Maths.Deg2Rad) is var sine && Math.Abs(sine) < 0.01f ? 0f : Maths.Sign(sine);

    float TurnAt(float s) => path.Direction(s - TurnWindow, s).SignedAngle(path.Direction(s, s + TurnWindow), Vector3.Up);

    float Segment(int to) => path.Along[to] - path.Along[to - 1];

    void LimitSpeeds(CutsceneStep step, float acceleration)
    {
        Speeds[0] = step.pathFromRoad ? Math.Min(Speeds[0], RoadArrivalSpeed) : 0f;
        for (int i = 1; i < Speeds.Length; i++)
            Speeds[i] = Math.Min(Speeds[i], MathF.Sqrt(Maths.Square(Speeds[i - 1]) + 2f * acceleration * Segment(i)));
        if (!step.driveAway && !step.impactAtEnd) Speeds[^1] = 0f;
        for (int i = Speeds.Length - 1; i > 0; i--)
            Speeds[i - 1] = Math.Min(Speeds[i - 1], MathF.Sqrt(Maths.Square(Speeds[i]) + 2f * Brake * Segment(i)));
    }

    // The tail swings out after the bend has begun, and comes back before the slide's window ends.
    void ShapeSlides(CutsceneStep step)
    {
        for (int pass = 0; pass < 2; pass++)
            for (int i = 1; i < Slides.Length; i++) Slides[i] = Smooth.Towards(Slides[i - 1], Slides[i], 1f / SlipLag, Segment(i));
        for (int i = 0; i < Slides.Length; i++)
        {
            float within = Maths.InverseLerp(step.SlipFrom, step.SlipTo, path.Along[i] / path.Length);
            Slides[i] *= Maths.SmoothStep(Math.Min(within, 1f - within) / SlipEdge);
        }
    }
}
