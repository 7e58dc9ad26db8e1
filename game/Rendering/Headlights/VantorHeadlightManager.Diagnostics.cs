/*
 * Lets tools look into the manager and stand in for its input. SelectExternalSources reuses the
 * scoring of the world beams with a car's position in place of the camera. PublishPreview writes
 * hand-made beams through the shared Pack and Upload, and sets previewActive, which holds back
 * Publish until ClearPreview. The Describe methods only read state and put it into text.
 */
using static System.FormattableString;

namespace Vantor.Rendering;

// For makers: beams set by hand, the lamps that shine on one car, and what the manager is doing.
public static partial class VantorHeadlightManager
{
    /// <param name="linearFinalColor">At its final strength.</param>
    public readonly record struct PreviewBeam(
        Vector3 position, Vector3 forward, Color linearFinalColor, float range, float outerAngle, float innerAngle);

    /// <summary>
    /// While this is set, PublishFrame and Publish return early, so nothing overwrites the hand-set
    /// beams or the preview camera.
    /// </summary>
    static bool previewActive;

    /// <summary>The headlights of other cars that light one car most, best first. Answers how many it wrote.</summary>
    public static int SelectExternalSources(int targetOwnerId, Vector3 targetPosition, VantorHeadlightEmitter[] results)
    {
        // Score reads the reference camera, so the target's position is put there for the loop and
        // the real values are put back after it.
        var reference = (HasReferenceCamera, ReferencePosition);
        (HasReferenceCamera, ReferencePosition) = (true, targetPosition);
        var others = emitters.FindAll(emitter => emitter.OwnerId != targetOwnerId);
        // This overwrites the scores that Select left on the emitters. Select works them all out
        // again before it compares any, so its choice is not affected.
        foreach (var emitter in others) emitter.Score = Score(emitter);
        (HasReferenceCamera, ReferencePosition) = reference;

        // The setting is held to 1 to 4 and then to the room in the array: with a setting of 4 and
        // two places, two are written.
        int most = Math.Min(results.Length, Math.Clamp(VantorHeadlightSettings.Load().maxVehicleHeadlights, 1, MaxVehicleHeadlights));
        // A zero score means unlit or out of range of the target. Equal scores go to the lower
        // owner, so that the result does not hang on list order alone.
        var best = others.Where(emitter => emitter.Score > 0f)
            .OrderByDescending(emitter => emitter.Score).ThenBy(emitter => emitter.OwnerId).Take(most).ToList();
        // Places past the returned count keep what the caller had in them.
        best.CopyTo(results);
        return best.Count;
    }

    public static void PublishPreview(
        Vector3 position, Vector3 forward, Color linearFinalColor, float range, float outerAngle, float innerAngle) =>
        PublishPreview([new PreviewBeam(position, forward, linearFinalColor, range, outerAngle, innerAngle)]);

    /// <summary>Shows these in place of the cars' beams until <see cref="ClearPreview"/>.</summary>
    public static void PublishPreview(PreviewBeam[] preview)
    {
        // Previews set no D vector of their own, so they keep the neutral one written here and
        // take no ground fade from a car.
        ClearEntries();
        (previewActive, BeamCount) = (true, Math.Min(preview.Length, MaxWorldHeadlights));
        for (int i = 0; i < BeamCount; i++)
        {
            var (position, forward, color, range, outerAngle, innerAngle) = preview[i];
            // No slot stands behind a preview beam, hence -1, and its index serves as the owner.
            var beam = new Beam { position = position, axis = forward.Normalized(), range = range, owner = i, slot = -1 };
            // The colour goes in as given, without fade, parity scale or LookIntensityScale.
            Pack(i, beam, color.Rgb, outerAngle, VantorHeadlightEmitter.AttenuationOf(range, outerAngle, innerAngle));
        }
        Upload();
    }

    /// <summary>
    /// Sets the reference by hand. It lasts until PublishFrame next finds a camera, which cannot
    /// happen during a preview.
    /// </summary>
    public static void SetPreviewCamera(Vector3 position, float tanHalfFov, float pixelHeight)
    {
        HasReferenceCamera = true;
        ReferencePosition = position;
        ReferenceTanHalfFov = tanHalfFov;
        ReferencePixelHeight = pixelHeight;
    }

    /// <summary>
    /// Uploads an empty set at once; the cars' beams come back with the next Publish.
    /// </summary>
    public static void ClearPreview()
    {
        (previewActive, BeamCount) = (false, 0);
        ClearEntries();
        Upload();
    }

    public static string Describe() =>
        $"mode={mode} emitters={EmitterCount} worldSlots={ActiveWorldSlots} keyword={(Shader.IsGlobalKeywordOn(Keyword) ? "on" : "off")}";

    /// <summary>
    /// The slot reads -1 for an emitter that is not seated, including one that is only waiting in
    /// Pending.
    /// </summary>
    public static string DescribeEmitters() => Describe() + string.Concat(emitters.Select((emitter, index) =>
        $"\n  [{index}] owner={emitter.OwnerId} illuminating={emitter.IsIlluminating} {emitter.DescribeSwitches()}"
        + $" slot={Array.FindIndex(slots, slot => slot.Seated == emitter)}"
        + Invariant($" pos={emitter.Position:F2} fwd={emitter.Forward:F2} range={emitter.Range:F0}")
        + Invariant($" cone={emitter.InnerAngle:F0}/{emitter.OuterAngle:F0} intensity={emitter.Intensity:F0}")));

    /// <summary>
    /// Beams are lettered by packed index, which can differ from the slot number after reversing or
    /// putting the nearest first.
    /// </summary>
    public static string DescribeWorldSlots() => $"{Describe()} packing={(ReversePacking ? "REVERSED" : "slot order")}"
        + string.Concat(beams.Take(BeamCount).Select((beam, index) => Invariant(
            $"\n  beam {(char)('A' + index)}: owner={beam.owner} slot={beam.slot} pos={beam.position:F1} energy={beam.energy:F1}")))
        + string.Concat(slots.Select((slot, index) => $"\n  slot {index}: {Describe(slot)}"));

    static string Describe(Slot slot) => slot.Seated == null
        ? "empty"
        : Invariant($"owner={slot.Seated.OwnerId} fade={slot.Fade:F2} score={slot.Seated.Score:F2}")
            + (slot.Pending == null ? "" : " (replacement queued)");
}
