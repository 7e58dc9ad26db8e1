/*
 * Damages, removes or forges what tells a shared folder's player, and checks that the game still
 * knows the same player or refuses the folder. The identity is known from player.json in that
 * folder and from a preference on this computer, and tests spoil one or both after TryChoose has
 * set them up. CloudFolder keeps its choice in static state, so the order of choosing, spoiling
 * and asking is what each test is about. Sync runs a whole cloud sync against the chosen folder.
 */
namespace Vantor.Tests.Save;

/// <summary>Who the player is in a shared folder, which stands in a file there that anything may damage.</summary>
public sealed class CloudFolderTests : SaveTest
{
    readonly string shared;

    public CloudFolderTests() => shared = Directory.CreateDirectory(Path.Combine(Scratch, "shared")).FullName;

    string PlayerFile => Path.Combine(shared, "player.json");

    [Fact]
    public void NoFlippedBitMakesThePlayerAStrangerToTheirSaves()
    {
        Assert.True(CloudFolder.TryChoose(shared, out _));
        Data.story.initialized = true;
        SetCash(7);
        Assert.Equal(CloudSyncStatus.Synced, Sync());
        (string player, string usual, byte[] sound) = (CloudFolder.PlayerId, Folders.Persistent, File.ReadAllBytes(PlayerFile));
        // The id stands in the file as plain text, so its bytes can be found and only they are
        // damaged.
        int start = sound.AsSpan().IndexOf(System.Text.Encoding.ASCII.GetBytes(player));
        for (int bit = start * 8; bit < (start + player.Length) * 8; bit++)
        {
            byte[] damaged = [.. sound];
            // Bit 83, for example, is bit 3 of byte 10, so that byte is XORed with 8.
            damaged[bit / 8] ^= (byte)(1 << (bit % 8));
            File.WriteAllBytes(PlayerFile, damaged);
            // This computer remembers its player, so here a damaged id may not even hold up the
            // sync.
            Assert.Equal(CloudSyncStatus.Synced, Sync());

            Folders.Persistent = Path.Combine(Scratch, "new computer");
            Preferences.Delete("Vantor.CloudPlayer");
            // A computer that remembers nothing may refuse the folder, but if it accepts it, it
            // must find the same player. Taking the damaged id for a new player would part them
            // from their saves.
            Assert.True(!CloudFolder.TryChoose(shared, out _) || CloudFolder.PlayerId == player, $"bit {bit}");
            Folders.Persistent = usual;
        }

        // The same flip in what this computer remembers.
        Preferences.SetString("Vantor.CloudPlayer", player[1..].Insert(0, player[0] == 'a' ? "b" : "a"));
        // The first letter became 'a', or 'b' if it was 'a' already, so the remembered id had the
        // right length but was certainly wrong.
        Assert.Equal(player, CloudFolder.PlayerId);
    }

    [Fact]
    public void ANewComputerFindsThePlayerWhoseFileIsRuined()
    {
        Assert.True(CloudFolder.TryChoose(shared, out _));
        (string player, string proof) = (CloudFolder.PlayerId, CloudFolder.ProofFor(shared, "server"));
        // JSON that breaks off after the key: the file is there but gives no id, and the
        // preference is removed too.
        File.WriteAllText(PlayerFile, "{\"id\":");
        Preferences.Delete("Vantor.CloudPlayer");
        Assert.True(CloudFolder.TryChoose(shared, out _));
        // The proof is compared as well, since the right id with another secret would not pass as
        // the same player online.
        Assert.Equal((player, proof), (CloudFolder.PlayerId, CloudFolder.ProofFor(shared, "server")));
    }

    [Fact]
    public void WhoeverTurnsTheCloudOffStaysThatPlayerOnline()
    {
        Assert.True(CloudFolder.TryChoose(shared, out _));
        (string player, string proof) = (CloudFolder.PlayerId, CloudFolder.ProofFor(shared, Vantor.Online.ServerScope.Identity));
        // The id and proof were taken before this, while the folder could still give them.
        Directory.Delete(shared, recursive: true);
        CloudFolder.Forget();
        IPlatformCloudSaveProvider provider = CloudSyncRuntime.CreatePlatformProvider();
        // The provider cannot save any more, yet it still names the player.
        Assert.Equal((false, player), (provider.IsSupported, provider.PlatformPlayerId));
        ((IPlatformIdentityProof)provider).RequestIdentityProof(answer => Assert.Contains(proof, answer));
    }

    [Fact]
    public void AFolderCannotNameAFileElsewhere()
    {
        string elsewhere = Path.Combine(Scratch, "elsewhere");
        // The backslashes of a Windows path would be escapes in JSON, so they are turned round;
        // the file must be refused for its id, not for bad syntax.
        File.WriteAllText(PlayerFile, $$"""{"id":"{{elsewhere.Replace("\\", "/")}}","secret":"x"}""");
        Assert.False(CloudFolder.TryChoose(shared, out _));
        Assert.Equal("", CloudFolder.Path);
    }

    [Fact]
    public void NobodyElseOnTheComputerCanReadThePlayersSecret()
    {
        // Windows has no Unix file modes, and asking for one there throws.
        if (OperatingSystem.IsWindows()) return;
        Assert.True(CloudFolder.TryChoose(shared, out _));
        // Equality, not a test for single flags: one more permission for group or others fails it.
        Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(PlayerFile));
    }

    /// <summary>
    /// Makes a new provider and coordinator each time, so nothing learned in an earlier sync helps
    /// a later one. Signing in comes first, and Result blocks until the sync has ended.
    /// </summary>
    static CloudSyncStatus Sync()
    {
        var provider = new GooglePlayCloudSaveProvider(PlayGamesSnapshots.OfPlayer());
        provider.SignIn(_ => { });
        return new CloudSyncCoordinator(Live, provider).SyncAsync(CloudSyncTrigger.Manual).Result;
    }
}
