namespace Vantor.Cutscenes;

/// <summary>One way of taking a car through a CarMove step.</summary>
abstract class CarMove(ICutsceneWorld world, CutsceneStep step)
{
    protected const float PullOutSteer = 16f;    // degrees, shown by a car that waits to pull out
    protected const float LaneChangeMin = 0.05f, FacingWindow = 1.2f;
    protected const float DriveAwayLoad = 0.4f;

    protected ICutsceneWorld World => world;
    protected CutsceneStep Step => step;
    protected float Duration => Math.Max(step.Seconds, 0.01f);

    /// <summary>Whether it can still be ticked after its end, since the car has not stopped there.</summary>
    public virtual bool DrivesOn => false;

    /// <summary>Poses the car for this frame; true at the end.</summary>
    public abstract bool Tick(float age, float dt);

    /// <summary>Stands the car where the move ends.</summary>
    public abstract void Settle();

    protected static float LoadAt(float speed) => speed > 0.3f ? Maths.Clamp01(0.25f + 0.04f * speed) : 0f;

    protected static float SpeedOf(float metres, float dt) => metres / Math.Max(dt, 0.0001f);
}
