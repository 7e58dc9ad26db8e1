/*
 * Checks the binary form of a ghost run: what is written comes back, damage is refused with a
 * reason, and saved ghosts are found by the account and record they belong to. The tests build
 * bytes from two fixed samples, often cut off the checksum at the end, and hand them to the
 * readers. A run without a checksum is still readable, which lets a test damage one field and see
 * the reader complain about that field. The later tests also go through the garage, inventory and
 * record stores, where the order of the changes matters.
 */
using System.Buffers.Binary;
using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Widgets;

namespace Vantor.Tests.Replay;

public sealed class GhostFileTests : SceneTest
{
    static readonly GhostRecorder.Sample[] Samples =
    [
        GhostRecorder.Sample.Of(new(1, 2, 3), Quaternion.Identity, steerRequest: 0, driftState: 0.11f, nitroFiring: false),
        GhostRecorder.Sample.Of(new(1, 6, 6), new(0, 1, 0, 0), steerRequest: -7, driftState: 0.12f, nitroFiring: true),
    ];

    [Fact]
    public void EveryFieldOfTheBuildComesBack()
    {
        // Held as object so that Filled writes into this very instance, even if the type is a
        // value type; the comparisons below rely on it being filled too.
        object build = new GhostMetadata
        {
            Stance = (StanceSettings)Filled(new StanceSettings()),
            Tires = (TireSettings)Filled(new TireSettings()),
        };
        // The checksum is cut off and a stray byte, 99, put behind the last frame, so the reader
        // must also cope with something left over at the end.
        byte[] bytes = [.. GhostRecorder.BuildGhostBytes((GhostMetadata)Filled(build), [.. Enumerable.Range(0, 600)], Samples)[..^GhostFormat.ChecksumSize], 99];

        Assert.Equal([0x47, 0x54, 0x47, 0x56, 19, 0, 0, 0], bytes[..8]);
        // The last frame ends in steering, drift and nitro, one byte each. 0x81 is -127 as a
        // signed byte, so the steer request of -7 was limited to full lock and did not wrap.
        Assert.Equal([0x81, 1, 1], bytes[^4..^1]);
        GhostRun run = GhostCar.ReadGhost(bytes);
        Assert.Equal((build, Time.Step), (run.Metadata, run.FrameInterval));
        Assert.Equal(Samples.Select(sample => new GhostRecordingFrame(sample.Position, sample.Rotation, sample.Nitro)), run.Frames);
        // 600 splits went in, but the last one read is 511: the list is cut after 512 entries.
        Assert.True(GhostCar.TryReadScoreSplits(bytes, out int[] splits) && splits is [0, .., 511]);
        Assert.Equal(build, WireJson.Read<GhostMetadata>(GhostCar.ExtractVisualSnapshotJson(bytes)));
        Assert.Equal(new GhostMeasure("CarIdä", Time.Step, 5), GhostFormat.Measure(bytes, out _));
    }

    /// <summary>
    /// Negative offsets count from the end. With no splits and two frames of 31 bytes, the tail is
    /// split count at -74, frame count at -70, interval at -66 and frames at -62 and -31. A frame
    /// holds 12 bytes of position, 16 of rotation and 3 of input. 0x7FC00000 is the bit pattern of
    /// a NaN. 0x8000 at -4 leaves the rotation's last byte at 0 and makes the steering byte 0x80,
    /// or -128, one below full lock.
    /// </summary>
    [Theory]
    [InlineData(0, 1, "no VGTG header")]
    [InlineData(4, 18, "v18 is not the current v19")]
    [InlineData(-74, -1, "split count -1")]
    [InlineData(-70, 1, "1 frames")]
    [InlineData(-70, 3, "3 frames")]
    [InlineData(-66, 0, "interval 0")]
    [InlineData(-31, 0x7FC00000, "frame 1 is not finite")]
    [InlineData(-4, 0x8000, "frame 1 has invalid input")]
    public void DamageIsNamed(int offset, int value, string message)
    {
        byte[] bytes = GhostRecorder.BuildGhostBytes(new() { CarId = "Citizen" }, [], Samples)[..^GhostFormat.ChecksumSize];
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(offset < 0 ? bytes.Length + offset : offset), value);
        Assert.Contains(message, Assert.Throws<InvalidDataException>(() => GhostCar.ReadGhost(bytes)).Message);
        // Measuring reports the same damage by returning null, where reading throws.
        Assert.Null(GhostFormat.Measure(bytes, out _));
    }

    [Fact]
    public void NoBitOfARunCanFlipUnseen()
    {
        byte[] bytes = GhostRecorder.BuildGhostBytes(new() { CarId = "Citizen" }, [], Samples);
        Assert.Equal(2, GhostCar.ReadGhost(bytes).Frames.Length);
        for (int i = 0; i < bytes.Length - GhostFormat.ChecksumSize; i++)
        {
            // One bit is wrong at a time: the lowest bit of this byte is flipped here and put back
            // below before the next byte has its turn.
            bytes[i] ^= 1;
            Assert.Throws<InvalidDataException>(() => GhostCar.ReadGhost(bytes));
            bytes[i] ^= 1;
        }
    }

    [Fact]
    public void APreviewShowsTheCarAsItWasAndJunkShowsNothing()
    {
        CarDefinition car = ContentRegistry.GetCarById("Citizen");
        CarInventory.SetActive(CarInventory.AddCar("Citizen", CarAcquisitionSource.Starter).instanceId);
        SelectionState.SetPaintColor(car, "pc-7-3");
        // The snapshot must be taken before the paint changes below, since the test compares the
        // car as it was with the car as it is.
        string snapshot = GhostRecorder.CaptureVisualSnapshotJson(car);
        byte[] bytes = GhostRecorder.BuildGhostBytes(GhostRecorder.CaptureMetadataFor(car), [], Samples)[..^GhostFormat.ChecksumSize];
        CarVisualCustomization then = SelectionState.GetVisualCustomization(car);
        SelectionState.SetPaintColor(car, "pc-2-2");
        GarageCustomizationStore.SetPaintElement(car, PaintElement.Hood, null, "pc-1-8");

        Assert.True(GhostCar.TryBuildPreviewRequest(snapshot, out var request));
        // The hood was painted after the snapshot, so a preview that is not the player's own must
        // not show it.
        Assert.False(request.Customization.PaintElements.Any);
        LicensePlateCustomization plate = GarageCustomizationStore.GetLicensePlate(car);
        CarInventory.SetActive(CarInventory.AddCar("Akira", CarAcquisitionSource.Used).instanceId);
        // For the player's own car the painted hood and the plate come from today's garage, even
        // while another car is the active one.
        Assert.True(GhostCar.TryBuildPreviewRequest(snapshot, out var own, isOwn: true) && own.Customization.PaintElements.Has(PaintElement.Hood));
        Assert.Equal(plate, own.Customization.LicensePlate);
        Assert.Equal(plate, RowCarPhoto.RequestFor(null, car, isOwn: true).Customization.LicensePlate);
        Assert.Equal((then.PaintColor, then.Wear, then.Stance),
            (request.Customization.PaintColor, request.Customization.Wear, request.Customization.Stance));
        // Unreadable wear or decals and an unknown field do not spoil the preview as long as the
        // car is known.
        Assert.True(GhostCar.TryBuildPreviewRequest("""{"CarId":"Citizen","WearJson":"{","DecalsJson":"[7","Later":1}""", out _));
        Assert.All(new[] { null, "", "[]", """{"CarId":"Unknown"}""" }, junk => Assert.False(GhostCar.TryBuildPreviewRequest(junk, out _)));
        // The last 74 bytes are the split count, frame count, interval and two frames. A cut at
        // any length below that falls before the end of the metadata, and no preview may come of
        // it.
        for (int length = 0; length < bytes.Length - 74; length++) Assert.False(GhostCar.TryBuildPreviewRequest(bytes[..length], out _));
        Assert.Null(GhostRecorder.CarGhostFilePath("../up", "Citizen"));
    }

    [Fact]
    public void OldSavesFindTheirGhostsAndNewOnesOnlyTheirOwn()
    {
        const string key = "Vuzezad.s1", car = "Citizen";
        // The same run with and without its checksum, so that the bytes returned tell which of the
        // two files was read.
        byte[] ghost = GhostRecorder.BuildGhostBytes(new() { CarId = car }, [], Samples), old = ghost[..^GhostFormat.ChecksumSize];
        var best = new TimedRecord { trackKey = key, carId = car, seconds = 61f };
        LocalRecords.Data.timed.Add(best);
        File.WriteAllBytes(Path.Combine(Folders.Persistent, $"ghost_{key}__car_{car}.bin"), old);
        Assert.Equal(old, GhostRecorder.ReadTimeGhost(key, car));

        // Older games kept every account's ghosts together.
        (string ann, string bob) = (new('a', 32), new('b', 32));
        Assert.True(SaveCoordinator.Current.TryClaim(ann, out _) && SaveCoordinator.SwitchAccount(bob, out _));
        // The switch brought in another account's records, so the record has to be added again
        // before its ghost can be looked up.
        LocalRecords.Data.timed.Add(best);
        Assert.Equal(old, GhostRecorder.ReadTimeGhost(key, car));

        // From here the record names its ghost by id. The shared old file does not match that id,
        // so nothing is found until the right file is written.
        LocalRecords.SetBestTime(key, car, 60f, GhostFormat.IdOf(ghost));
        Assert.Null(GhostRecorder.ReadTimeGhost(key, car));
        File.WriteAllBytes(GhostRecorder.CarGhostFilePath(key, car), ghost);
        Assert.Equal(ghost, GhostRecorder.ReadTimeGhost(key, car));
        // The first account's record names no ghost, so it still leads to the old shared file and
        // not to the one just written.
        Assert.True(SaveCoordinator.SwitchAccount(ann, out _));
        Assert.Equal(old, GhostRecorder.ReadTimeGhost(key, car));
    }

    /// <summary>Gives every text and number a value of its own.</summary>
    static object Filled(object record)
    {
        foreach ((int index, var field) in record.GetType().GetFields().Index())
        {
            // The umlaut takes two bytes in UTF-8, so a length counted in characters would be
            // noticed.
            if (field.FieldType == typeof(string)) field.SetValue(record, field.Name + "ä");
            else if (field.FieldType.IsPrimitive) field.SetValue(record, Convert.ChangeType(index + 1.1, field.FieldType));
        }
        return record;
    }
}
