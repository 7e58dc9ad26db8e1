namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    /// <summary>The main file was loaded or written by us. One that was not never becomes the previous generation.</summary>
    bool mainVerified;

    /// <summary>For tests: called at every fault point of a write, and may throw to stand for a crash.</summary>
    public Action<SaveFaultPoint>? FaultInjector { get; set; }

    /// <summary>For tests: the next write runs out of disk.</summary>
    public bool SimulateWriteFailure { get; set; }

    public void Fault(SaveFaultPoint point) => FaultInjector?.Invoke(point);

    /// <summary>Write aside, read back, rotate, promote: wherever this stops, the next load finds a whole generation.</summary>
    void WriteGeneration(byte[] bytes, PlayerSaveEnvelope envelope)
    {
        LateFlush.Finish();    // the tree may name ghosts that were written just now
        System.IO.Directory.CreateDirectory(Directory);
        Fault(SaveFaultPoint.BeforeCandidateWrite);
        WriteCandidate(bytes);
        Fault(SaveFaultPoint.AfterCandidateWrite);
        VerifyCandidate(envelope);
        Fault(SaveFaultPoint.AfterVerification);
        if (File.Exists(MainPath)) RotateMain();
        Fault(SaveFaultPoint.BeforePromotion);
        AtomicFile.Promote(CandidatePath, MainPath);
    }

    void WriteCandidate(ReadOnlySpan<byte> bytes)
    {
        using var file = SaveFiles.CreateDurable(CandidatePath);
        if (SimulateWriteFailure)
        {
            SimulateWriteFailure = false;
            file.Write(bytes[..(bytes.Length / 3)]);
            throw new IOException("Simulated write failure (disk full).");
        }
        if (FaultInjector != null)
        {
            file.Write(bytes[..(bytes.Length / 2)]);
            file.Flush(flushToDisk: true);
            Fault(SaveFaultPoint.DuringCandidateWrite);
            bytes = bytes[(bytes.Length / 2)..];
        }
        file.Write(bytes);
        file.Flush(flushToDisk: true);
    }

    void VerifyCandidate(PlayerSaveEnvelope envelope)
    {
        var written = SaveSerializer.Decode(SafeFile.Read(CandidatePath), deserialize: false);
        if (written.Ok && written.Envelope.commitId == envelope.commitId) return;
        throw new IOException("Candidate failed verification: " + (written.Error ?? "commit id mismatch"));
    }

    void RotateMain()
    {
        string target = mainVerified ? PreviousPath : CorruptMainPath;
        SafeFile.Delete(target);
        if (mainVerified) Fault(SaveFaultPoint.DuringRotation);
        AtomicFile.Promote(MainPath, target);
    }
}
