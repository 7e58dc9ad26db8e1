/*
 * Turns the seated slots into beams the shaders can read: four packed vector arrays, a count, a
 * shape vector and a keyword, all set as shader globals. Publish moves the fades on, lists the lit
 * slots, packs one entry for each and calls Upload. Previews skip the slots but go through the
 * same second Pack and the same Upload. The beams array is filled alongside, so that C# code sees
 * the numbers the shaders got, and BeamCount bounds both.
 */
namespace Vantor.Rendering;

public static partial class VantorHeadlightManager
{
    /// <summary>A beam as the shaders were given it, for code that lights things by itself.</summary>
    public struct Beam
    {
        public Vector3 position, axis;
        public float range, cosOuter, sinOuter, energy;
        public int owner, slot;
    }

    /// <summary>A beam dies out below its car, so that it does not shine through the road on to the hairpin underneath.</summary>
    public const float GroundFadeStartBelowLamp = 0.9f, GroundFadeMeters = 0.8f, RoadFloorFadeMeters = 0.5f;

    static readonly ShaderId Keyword = CustomKeywordName, MetaId = "_VantorHeadlightMeta", ShapeId = "_VantorHeadlightShape";
    static readonly ShaderId AId = "_VantorHeadlightA", BId = "_VantorHeadlightB", CId = "_VantorHeadlightC", DId = "_VantorHeadlightD";
    static readonly Vector4[] packedA = new Vector4[MaxWorldHeadlights], packedB = new Vector4[MaxWorldHeadlights];
    static readonly Vector4[] packedC = new Vector4[MaxWorldHeadlights], packedD = new Vector4[MaxWorldHeadlights];
    static readonly Beam[] beams = new Beam[MaxWorldHeadlights];
    /// <summary>
    /// Held weakly so that the manager does not keep an unloaded road alive; once the owner is gone
    /// the height cut lapses by itself.
    /// </summary>
    static readonly WeakReference roadFloorOwner = new(null);
    static float roadFloorY;

    public static int BeamCount { get; private set; }
    public static int ActiveWorldSlots => BeamCount;

    // Also far from the camera. The keyword changes every shader on the road, and none may be made anew when a lit car comes near.
    static bool IsAnyLit => mode == VantorHeadlightMode.Custom && emitters.Exists(static lamp => lamp.IsIlluminating);

    /// <summary>Counts publications.</summary>
    public static int BeamVersion { get; private set; }

    /// <summary>Packs from the last slot down, and leaves the nearest beam where it falls instead of putting it first.</summary>
    public static bool ReversePacking { get; set; }
    public static float LookIntensityScale { get; set; } = 1f;
    public static float LookCeilingScale { get; set; } = 1f;

    /// <summary>Beams fade out below this height for as long as the road that set it exists.</summary>
    public static float RoadFloorCutY => roadFloorOwner.Target.IsAlive() ? roadFloorY - RoadFloorFadeMeters : float.NegativeInfinity;

    /// <summary>
    /// Only indexes below BeamCount belong to the current publication, as ClearEntries leaves this
    /// array alone. The reference points into the shared array, so the next publication changes
    /// what it shows.
    /// </summary>
    public static ref readonly Beam BeamAt(int index) => ref beams[index];

    public static void SetRoadFloor(object owner, float lowestRoadY)
    {
        (roadFloorOwner.Target, roadFloorY) = (owner, lowestRoadY);
        // Sent at once because Publish does not run while a preview is up or the mode is Off.
        // BeamVersion stays as it was.
        UploadShape(VantorHeadlightSettings.Load());
    }

    static void Publish(float seconds)
    {
        // A preview also halts the fades here, so they go on from the same value after
        // ClearPreview.
        if (previewActive) return;
        var settings = VantorHeadlightSettings.Load();
        // The step is a share of a whole fade: a frame of 0.016 s with 0.12 s per fade gives
        // 0.133, so a beam is full after eight frames. Publish(0f) gives a step of zero.
        AdvanceFades(seconds / MathF.Max(0.01f, settings.slotFadeSeconds));

        Span<int> order = stackalloc int[MaxWorldHeadlights];
        BeamCount = 0;
        for (int i = 0; i < MaxWorldHeadlights; i++)
        {
            int slot = ReversePacking ? MaxWorldHeadlights - 1 - i : i;
            // A seated lamp counts even at Fade 0; it then takes an entry with black light.
            if (slots[slot].Seated is { IsIlluminating: true }) order[BeamCount++] = slot;
        }
        ClearEntries();
        if (!ReversePacking && HasReferenceCamera && BeamCount > 1) PutNearestFirst(order[..BeamCount]);
        for (int i = 0; i < BeamCount; i++) Pack(i, order[i], settings.referenceParityScale * LookIntensityScale);
        Upload();
    }

    /// <summary>
    /// Gives entries past BeamCount zero light, so that nothing of an earlier, longer publication
    /// stays in the arrays. It must run before packing, not after.
    /// </summary>
    static void ClearEntries()
    {
        for (int i = 0; i < MaxWorldHeadlights; i++)
        {
            // The unit vectors keep the direction and the fade plane well formed in entries that
            // hold no beam.
            packedA[i] = Vector4.UnitW;
            packedB[i] = Vector4.UnitY;
            packedC[i] = Vector4.Zero;
            packedD[i] = Vector4.UnitW;
        }
    }

    static void Upload()
    {
        BeamVersion++;
        Shader.Globals.Set(AId, packedA);
        Shader.Globals.Set(BId, packedB);
        Shader.Globals.Set(CId, packedC);
        Shader.Globals.Set(DId, packedD);
        Shader.Globals.Set(MetaId, BeamCount);
        UploadShape(VantorHeadlightSettings.Load());
        // BeamCount alone can turn the keyword on, which lets a preview show even when the mode is
        // Off.
        Shader.SetGlobalKeyword(Keyword, BeamCount > 0 || IsAnyLit);
    }

    /// <summary>
    /// Swaps one entry and sorts nothing else: 0, 1, 2 with slot 2 nearest becomes 2, 1, 0. On a
    /// tie the earlier slot stays ahead. The order must not be empty.
    /// </summary>
    static void PutNearestFirst(Span<int> order)
    {
        static float Distance(int slot) => Vector3.DistanceSquared(slots[slot].Seated.Position, ReferencePosition);

        int nearest = 0;
        for (int i = 1; i < order.Length; i++)
            if (Distance(order[i]) < Distance(order[nearest])) nearest = i;
        (order[0], order[nearest]) = (order[nearest], order[0]);
    }

    static void Pack(int entry, int slot, float scale)
    {
        var emitter = slots[slot].Seated;
        Vector3 light = emitter.LinearColor.Rgb * (scale * emitter.Intensity * slots[slot].Fade), up = emitter.CarUp;
        // Heights are measured along the car's own up, so the fade plane tilts with the car.
        float darkBelow = Vector3.Dot(emitter.Position, up) - GroundFadeStartBelowLamp - GroundFadeMeters;
        // The dot product of this vector with (point, 1) is 0 at darkBelow and 1 at 0.9 m below
        // the lamp. For a lamp at height 1 on a level car, darkBelow is -0.7 and the vector is (0,
        // 1.25, 0, 0.875), which gives 0 at height -0.7 and 1 at 0.1.
        packedD[entry] = new Vector4(up, -darkBelow) / GroundFadeMeters;
        var beam =
            new Beam { position = emitter.Position, axis = emitter.Forward, range = emitter.Range, owner = emitter.OwnerId, slot = slot };
        Pack(entry, beam, light, emitter.OuterAngle, emitter.AttenuationConstants);
    }

    static void Pack(int entry, Beam beam, Vector3 light, float outerAngle, Vector4 attenuation)
    {
        packedA[entry] = new Vector4(beam.position, attenuation.X);
        // Stored reversed, pointing from the lit scene back to the lamp, whereas Beam.axis keeps
        // the forward direction.
        packedB[entry] = new Vector4(-beam.axis, attenuation.Z);
        packedC[entry] = new Vector4(light, attenuation.W);
        // The outer angle spans the whole cone, so its half is what lies between the axis and the
        // edge.
        Vector2 cone = Vector2.FromAngle(outerAngle / 2f);
        beams[entry] = beam with { cosOuter = cone.X, sinOuter = cone.Y, energy = light.Largest };
    }

    /// <summary>
    /// Y and Z carry the ceiling, X and W the road cut; a pair left at zero means that limit is
    /// absent. A ceiling of 0.6 gives Y 1.667 and Z 0.6. A lowest road at 10 gives X 9.5 and W 2,
    /// so (height - X) * W runs from 0 at 9.5 to 1 at 10.
    /// </summary>
    static void UploadShape(VantorHeadlightSettings settings)
    {
        float ceiling = settings.beamCeiling * LookCeilingScale;
        var shape = Vector4.Zero;
        if (ceiling > 0f) (shape.Y, shape.Z) = (1f / ceiling, ceiling);
        // The test also keeps the negative infinity of RoadFloorCutY out of the shader value when
        // there is no road.
        if (roadFloorOwner.Target.IsAlive()) (shape.X, shape.W) = (RoadFloorCutY, 1f / RoadFloorFadeMeters);
        Shader.Globals.Set(ShapeId, shape);
    }
}
