/*
 * Turns the bytes of a ghost file into one car of a replay. ReadPlayable decodes them, and the
 * metadata, frames and frame interval go into a new recording. Damaged bytes or a blank car id
 * give false, with a null recording and an interval of 0.
 */
namespace Vantor.Replay;

public sealed partial class GhostCar
{
    /// <summary>Makes a ghost one of the cars of a replay.</summary>
    public static bool TryBuildReplayCar(
        byte[] bytes, string displayName, bool isPlayer, [NotNullWhen(true)] out ReplayCarRecording? recording, out float interval)
    {
        (recording, interval) = (null, 0f);
        GhostRun ghost;
        try
        {
            ghost = ReadPlayable(bytes);
        }
        catch (Exception exception) when (GhostFormat.IsDamage(exception))
        {
            return false;
        }
        if (string.IsNullOrWhiteSpace(ghost.Metadata.CarId)) return false;

        // The interval goes both into the recording and out to the caller.
        recording = new ReplayCarRecording
        {
            Name = string.IsNullOrWhiteSpace(displayName) ? "PLAYER" : displayName,
            IsPlayer = isPlayer,
            CarId = ghost.Metadata.CarId,
            VisualSnapshotJson = ExtractVisualSnapshotJson(bytes),
            FrameInterval = interval = ghost.FrameInterval,
        };
        recording.GhostFrames.AddRange(ghost.Frames);
        return true;
    }
}
