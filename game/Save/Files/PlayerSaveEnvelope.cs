namespace Vantor.Save;

/// <summary>The header of one saved generation: where it stands in its save's history, whose it is, and how to check it.</summary>
public sealed class PlayerSaveEnvelope
{
    public string magic = SaveSchema.Magic;
    public int envelopeVersion = SaveSchema.EnvelopeVersion;
    public int schemaVersion = SaveSchema.CurrentSchemaVersion;
    public int minimumReaderVersion = SaveSchema.MinimumReaderVersion;
    public string lineageId;    // shared by all generations of one save
    public string commitId;
    public string parentCommitId;
    public long revision;
    public string ownerAccount;    // empty while unclaimed
    public string writerInstallationId;
    public string appVersion;
    public string buildId;
    public long totalPlaySeconds;
    public long writtenUtcTicks;
    public int uncompressedPayloadBytes;
    public int compressedPayloadBytes;
    public string payloadSha256;    // of the compressed payload

    public PlayerSaveEnvelope Clone() => (PlayerSaveEnvelope)MemberwiseClone();
}
