using Vantor.Online;

namespace Vantor.Replay;

/// <summary>A whole ghost file, read and checked.</summary>
public sealed record GhostRun(GhostMetadata Metadata, GhostRecordingFrame[] Frames, float FrameInterval);

/// <summary>A recorded run driving beside the player. This file reads ghost files.</summary>
public sealed partial class GhostCar : Component
{
    /// <summary>Throws for bytes that are no ghost; see <see cref="GhostFormat.IsDamage"/>.</summary>
    public static GhostRun ReadGhost(byte[] bytes)
    {
        using BinaryReader reader = GhostFormat.Open(bytes);
        GhostMetadata metadata = ReadMetadata(reader, GhostFormat.ReadVersion(reader));
        return new GhostRun(metadata, GhostFormat.ReadFrames(reader, out float interval), interval);
    }

    public static GhostMetadata ReadMetadata(BinaryReader reader, int version)
    {
        GhostFormat.RequireCurrent(version);
        var metadata = new GhostMetadata();
        metadata.PassInFileOrder(new FieldReader(reader));
        return metadata;
    }

    public static bool TryReadMetadata(byte[]? bytes, out GhostMetadata metadata)
    {
        metadata = default;
        try
        {
            using BinaryReader reader = GhostFormat.Open(bytes ?? []);
            metadata = ReadMetadata(reader, GhostFormat.ReadVersion(reader));
            return !string.IsNullOrWhiteSpace(metadata.CarId);
        }
        catch (Exception exception) when (GhostFormat.IsDamage(exception))
        {
            return false;
        }
    }

    /// <summary>The drift score at each zone edge; only drift records have them.</summary>
    public static bool TryReadScoreSplits(byte[] bytes, out int[] splits)
    {
        splits = [];
        try
        {
            using BinaryReader reader = GhostFormat.Open(bytes);
            ReadMetadata(reader, GhostFormat.ReadVersion(reader));
            splits = new int[GhostFormat.ReadScoreSplitCount(reader)];
            for (int i = 0; i < splits.Length; i++) splits[i] = reader.ReadInt32();
            return splits.Length > 0;
        }
        catch (Exception exception) when (GhostFormat.IsDamage(exception))
        {
            return false;
        }
    }

    /// <summary>The build as JSON; empty when the bytes hold none.</summary>
    public static string ExtractVisualSnapshotJson(byte[]? bytes)
    {
        try
        {
            return TryReadMetadata(bytes, out GhostMetadata metadata) ? WireJson.Write(metadata) : "";
        }
        catch (ArgumentException)
        {
            return "";    // a number that JSON cannot hold
        }
    }

    sealed class FieldReader(BinaryReader reader) : GhostMetadata.IFields
    {
        public void Pass(ref string text) => text = reader.ReadString();

        public void Pass(ref float number) => number = reader.ReadSingle();

        public void Pass(ref int number) => number = reader.ReadInt32();
    }
}
