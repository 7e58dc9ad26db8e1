/*
 * Turns a run and the car that drove it into the bytes of a ghost file. CaptureMetadataFor gathers
 * the car's build from the garage, and Sample.Of squeezes a physics step into a frame of fixed
 * size. BuildGhostBytes joins the two in a set order: magic, version, metadata, splits, frame
 * count, step length, frames, checksum. A reader depends on that order, so a field that is added,
 * dropped or moved changes the format.
 */
using System.Runtime.InteropServices;
using System.Text;
using Vantor.Online;

namespace Vantor.Replay;

/// <summary>Records the player's runs. This file captures a car's build and writes ghost files.</summary>
public sealed partial class GhostRecorder : Component
{
    const float DriftThreshold = 0.12f;

    /// <summary>One physics step, byte for byte as the file holds it, so that a finished run is written without packing it first.</summary>
    [StructLayout(LayoutKind.Sequential, Pack = 1, Size = GhostFormat.FrameSize)]
    public readonly record struct Sample(Vector3 Position, Quaternion Rotation, sbyte Steer = 0, bool Drift = false, bool Nitro = false)
    {
        /// <summary>
        /// The steering is clamped before it is scaled, so a request beyond full lock still fits an
        /// sbyte: 0.5 becomes 63.5 and is rounded to 64, and -1.4 becomes -127. Drift is kept only
        /// as yes or no, and a state of exactly 0.12 counts as yes.
        /// </summary>
        public static Sample Of(Vector3 position, Quaternion rotation, float steerRequest, float driftState, bool nitroFiring) =>
            new(position, rotation, (sbyte)MathF.Round(Math.Clamp(steerRequest, -1, 1) * 127), driftState >= DriftThreshold, nitroFiring);
    }

    public static byte[] BuildGhostBytes(GhostMetadata metadata, ReadOnlySpan<int> splits, ReadOnlySpan<Sample> frames)
    {
        // Room for the frames and 1024 bytes for everything else; if that is too little, the
        // stream grows by itself.
        using var stream = new MemoryStream(frames.Length * GhostFormat.FrameSize + 1024);
        using var writer = new BinaryWriter(stream, Encoding.UTF8);
        writer.Write(GhostFormat.Magic);
        writer.Write(GhostFormat.Version);
        WriteMetadata(writer, metadata);

        // Splits past MaxScoreSplits are dropped from the end. The cut comes before the count is
        // written, so the count matches what follows. A null array arrives as an empty span and
        // gives a count of 0.
        splits = splits[..Math.Min(splits.Length, GhostFormat.MaxScoreSplits)];
        writer.Write(splits.Length);
        foreach (int split in splits) writer.Write(split);

        writer.Write(frames.Length);
        writer.Write(Time.Step);
        writer.Write(MemoryMarshal.AsBytes(frames));
        // The buffer can be longer than what was written, so it is cut to the stream's length. The
        // span is taken before the checksum goes out and therefore covers everything ahead of it,
        // magic included.
        GhostFormat.WriteChecksum(writer, stream.GetBuffer().AsSpan(0, (int)stream.Length));
        return stream.ToArray();
    }

    public static void WriteMetadata(BinaryWriter writer, GhostMetadata metadata) => metadata.PassInFileOrder(new FieldWriter(writer));

    public static GhostMetadata CaptureCurrentMetadata() => CaptureMetadataFor(SelectionState.SelectedCar);

    public static string CaptureVisualSnapshotJson(CarDefinition car) => car == null ? "" : WireJson.Write(CaptureMetadataFor(car));

    /// <summary>The car as it stands in the player's garage.</summary>
    public static GhostMetadata CaptureMetadataFor(CarDefinition car)
    {
        CarVisualCustomization look = SelectionState.GetVisualCustomization(car);
        (HangerSlotCustomization front, HangerSlotCustomization rear) = look.Hangers;
        // A part that is not fitted is stored as an empty id rather than null. The order here has
        // no bearing on the file; PassInFileOrder decides that.
        return new GhostMetadata
        {
            WheelId = SelectionState.GetSelectedWheel(car)?.Id ?? "",
            PaintPresetId = look.PaintPreset.Id,
            PaintShiftColorId = look.PaintPreset.ShiftColorId ?? "",
            PaintColorId = look.PaintColor.Id,
            RimFinishId = look.RimFinish.Id,
            RimColorId = look.RimColor.Id,
            RimLipColorId = look.RimLip.ColorId ?? "",
            RimLipFinishId = look.RimLip.FinishId,
            ExhaustId = SelectionState.GetSelectedExhaust(car)?.Id ?? "",
            SpoilerId = SelectionState.GetSelectedSpoiler(car)?.Id ?? "",
            Stance = look.Stance,
            Tires = look.Tires,
            DecalsJson = GarageCustomizationStore.SerializeDecals(GarageCustomizationStore.GetDecals(car)),
            BodyState = GarageCustomizationStore.GetBodyState(car),
            CarId = car?.Id ?? "",
            WearJson = WireJson.Write(look.Wear),
            FrontHangerId = front.Definition?.Id ?? "",
            FrontHangerRingColorId = front.RingColor.Id,
            FrontHangerStrapColorId = front.StrapColor.Id,
            RearHangerId = rear.Definition?.Id ?? "",
            RearHangerRingColorId = rear.RingColor.Id,
            RearHangerStrapColorId = rear.StrapColor.Id,
            UnderglowPresetId = look.Underglow.Preset.Id,
            UnderglowColorId = look.Underglow.Color.Id,
            FrontLightWeaveAnimationId = look.LightWeave.Front.AnimationId,
            FrontLightWeaveColorId = look.LightWeave.Front.ColorId,
            RearLightWeaveAnimationId = look.LightWeave.Rear.AnimationId,
            RearLightWeaveColorId = look.LightWeave.Rear.ColorId,
        };
    }

    sealed class FieldWriter(BinaryWriter writer) : GhostMetadata.IFields
    {
        /// <summary>
        /// BinaryWriter throws on a null string, so null goes out as an empty one and cannot be
        /// told from it afterwards.
        /// </summary>
        public void Pass(ref string text) => writer.Write(text ?? "");

        public void Pass(ref float number) => writer.Write(number);

        public void Pass(ref int number) => writer.Write(number);
    }
}
