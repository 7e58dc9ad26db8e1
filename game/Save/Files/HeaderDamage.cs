namespace Vantor.Save;

/// <summary>
/// A file's hash covers only its payload. These checks catch the flipped bits of an envelope that would cost the player
/// their save: the one that makes it another account's, and the one that makes it a newer game's.
/// </summary>
internal static class HeaderDamage
{
    /// <summary>Fingerprints are hashes, so two that differ in a single character are one account, once written wrong.</summary>
    public static bool IsGarbled(string account, string expected) =>
        account.Length == expected.Length && account.Zip(expected).Count(pair => pair.First != pair.Second) == 1;

    /// <summary>A build writes one pair of versions. Its name over another pair, a single bit away, is no newer game's work.</summary>
    public static bool HasFlippedVersion(PlayerSaveEnvelope envelope, PlayerSaveEnvelope sound) =>
        sound is { buildId.Length: > 0 }
        && envelope.buildId == sound.buildId
        && int.PopCount(envelope.schemaVersion ^ sound.schemaVersion)
            + int.PopCount(envelope.minimumReaderVersion ^ sound.minimumReaderVersion) == 1;
}
