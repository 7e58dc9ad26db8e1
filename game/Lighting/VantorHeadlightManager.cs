namespace Vantor.Lighting;

/// <summary>The headlight beams that light the world, and what a look and a road tell them.</summary>
public static partial class VantorHeadlightManager
{
    public struct Beam
    {
        public Vector3 position, axis;
        public float range, cosOuter, sinOuter, energy;
        public int owner, slot;
    }

    public const int MaxWorldHeadlights = 4;
    public const float RoadFloorFadeMeters = 0.5f;

    static readonly Beam[] beams = new Beam[MaxWorldHeadlights];
    static object roadFloorOwner;
    static float roadFloorY;

    public static int BeamCount { get; private set; }
    public static float LookIntensityScale { get; set; } = 1f;
    public static float LookCeilingScale { get; set; } = 1f;

    /// <summary>Beams fade out below this height for as long as the road that set it exists.</summary>
    public static float RoadFloorCutY => roadFloorOwner.IsAlive() ? roadFloorY - RoadFloorFadeMeters : float.NegativeInfinity;

    public static ref readonly Beam BeamAt(int index) => ref beams[index];

    public static void SetRoadFloor(object owner, float lowestRoadY) => (roadFloorOwner, roadFloorY) = (owner, lowestRoadY);
}
