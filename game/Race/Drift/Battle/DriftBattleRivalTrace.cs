/*
 * Keeps a car's poses at a fixed time step in arrays allocated once, and gives back a blended pose
 * for any time. Begin starts a recording over the old one, Record adds one pose per step, and Stop
 * or a full buffer ends it.
 */
namespace Vantor.Race;

/// <summary>Where the rival's car was throughout its run, for its ghost to drive again.</summary>
public sealed class DriftBattleRivalTrace
{
    /// <summary>45 seconds at the usual step.</summary>
    public const int Capacity = 2250;

    readonly Vector3[] positions = new Vector3[Capacity];
    readonly Quaternion[] rotations = new Quaternion[Capacity];

    public int Count { get; private set; }
    public float Step { get; private set; } = 0.02f;
    public bool Recording { get; private set; }
    public CarDefinition? Car { get; private set; }

    public bool Empty => Count == 0 && !Recording;
    public bool Playable => Count >= 2 && !Recording;
    /// <summary>
    /// Poses bound the intervals, so 101 of them at 0.02 span 2 seconds.
    /// </summary>
    public float Duration => Step * Math.Max(Count - 1, 0);

    public void Begin(float step, CarDefinition car)
    {
        Car = car;
        Count = 0;
        // Sample divides by the step, so it must stay above zero.
        Step = MathF.Max(step, 0.001f);
        Recording = true;
    }

    public void Record(Vector3 position, Quaternion rotation)
    {
        if (!Recording) return;
        (positions[Count], rotations[Count]) = (position, rotation);
        // Recording ends with the last free slot, which keeps the next index in range.
        Recording = ++Count < Capacity;
    }

    public void Stop() => Recording = false;

    public void Clear()
    {
        Car = null;
        Count = 0;
        Recording = false;
    }

    public void Sample(float time, out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = Count > 0 ? (positions[0], rotations[0]) : (Vector3.Zero, Quaternion.Identity);
        if (Count < 2) return;
        float at = Maths.Clamp(time / Step, 0f, Count - 1);
        // At step 0.02, time 0.05 gives 2.5: halfway between poses 2 and 3. At the very end the
        // second to last pose is taken with a blend of 1, so its successor exists.
        int before = Math.Min((int)at, Count - 2);
        position = Vector3.Lerp(positions[before], positions[before + 1], at - before);
        rotation = Turn.Slerp(rotations[before], rotations[before + 1], at - before);
    }
}
