/*
 * Damages, locks or ages what the client stores on disk and checks what it makes of it: the login
 * slots, the vault, the cache and the outbox. Most cases write through the normal calls, then
 * change the files or slots underneath, and read again after GameLoop.Reset or through a newly
 * opened object, so that the answer comes from storage and not from memory. Two further tests
 * cover the masking of secrets in the log and the conversion of versions to build numbers.
 */
using Vantor.App;
using Vantor.Online;
using Store = Vantor.Online.SupabaseSessionStore;

namespace Vantor.Tests.Online;

/// <summary>What the client keeps on this computer, and what it makes of damage.</summary>
public sealed class StorageTests : SceneTest
{
    static readonly string User = $"{Guid.NewGuid()}";

    [Theory]
    [InlineData(null, null, "Success 2")]
    [InlineData("torn", null, "Success 1")]
    [InlineData("edited", null, "Success 1")]
    [InlineData("torn", "", "Corrupt credential_record_corrupt")]
    [InlineData("", "", "Corrupt credentials_missing_for_known_account")]
    public void TheNewestWholeSlotWins(string primary, string backup, string loaded)
    {
        // Two saves fill both slots: the primary holds generation 2 and the backup generation 1. A
        // null in the cases leaves a slot as it was saved.
        for (int generation = 1; generation <= 2; generation++)
            Assert.True(Store.TrySave(new() { userId = User, refreshToken = "token", generation = generation }, out _));
        SupabaseCredentialVault.TryRead(Store.PrimaryVaultKey, out string stored);
        // The edited case changes the token inside an otherwise whole record. It must be noticed
        // just like a torn one, so that generation 1 is loaded from the backup.
        if (primary != null)
            SupabaseCredentialVault.TryWrite(Store.PrimaryVaultKey, primary == "edited" ? stored.Replace("\"token", "\"taken") : primary);
        if (backup != null) SupabaseCredentialVault.TryWrite(Store.BackupVaultKey, backup);

        GameLoop.Reset();
        Assert.Equal(loaded, $"{Store.Load(out Store.Record record, out string detail)} {record?.generation}{detail}");
    }

    [Theory]
    [InlineData("vault_v1.bin")]
    [InlineData("vault_v1.key")]
    public void ASecretThatAVirusScannerHoldsIsWaitedFor(string file)
    {
        SupabaseCredentialVault.TryWrite("login", "Ann's");
        GameLoop.Reset();
        // FileShare.None keeps others from opening the file. It is let go after 200 milliseconds,
        // so the read can succeed only by trying again.
        var held = new FileStream(Path.Combine(Folders.Persistent, file), FileMode.Open, FileAccess.Read, FileShare.None);
        Task.Delay(200).ContinueWith(_ => held.Dispose());
        Assert.Equal((true, "Ann's"), (SupabaseCredentialVault.TryRead("login", out string kept), kept));
    }

    [Fact]
    public void TheAnchorKeepsOutAnothersSession()
    {
        Store.RememberAccountAnchor(User);
        var foreign = new Store.Record { userId = $"{Guid.NewGuid()}", refreshToken = "token", generation = 1 };
        Assert.False(Store.TrySave(foreign, out _));
        // Written straight into the vault, past the check in TrySave, to show that Load compares
        // the user with the anchor as well.
        SupabaseCredentialVault.TryWrite(Store.PrimaryVaultKey, Store.Serialize(foreign));
        Assert.Equal((SupabaseSessionLoadResult.IdentityMismatch, User), (Store.Load(out _, out _), Store.AccountAnchorUserId));
    }

    [Fact]
    public void TheCacheKnowsAgesAndKeepsToItsBudget()
    {
        var clock = new Clock();
        OnlineClock.Source = clock;
        // Written before any account is anchored, so it must not be readable once User is.
        OnlineCache.Write("board.a", "nobody's");
        Store.RememberAccountAnchor(User);
        Assert.False(OnlineCache.TryRead("board.a", out _, out _));
        foreach (string key in new[] { "board.a", "boards" }) OnlineCache.Write(key, "{}");
        clock.Now += TimeSpan.FromSeconds(10);
        // The dot belongs to the prefix, so board.a goes and boards stays. A missing entry has the
        // age long.MaxValue.
        OnlineCache.DeletePrefix("board.");
        Assert.Equal((long.MaxValue, 10), (OnlineCache.AgeOf("board.a"), OnlineCache.AgeOf("boards")));
        // The clock had run ahead, and is right again.
        clock.Now -= TimeSpan.FromDays(1);
        // The entry now lies in the future. Its age is not negative but the highest there is, so
        // it counts as stale.
        Assert.Equal(long.MaxValue, OnlineCache.AgeOf("boards"));

        // Each blob is 100 bytes short of half the budget, so two fit and a third does not.
        // Reading a before each write keeps it in recent use, so b makes way for c. The clock
        // moves between the steps to keep the times apart.
        foreach (string name in new[] { "a", "b", "c" })
        {
            clock.Now += TimeSpan.FromSeconds(10);
            OnlineCache.TryReadBlob("ghosts", "a", out _);
            clock.Now += TimeSpan.FromSeconds(10);
            OnlineCache.WriteBlob("ghosts", name, new byte[OnlineCache.BlobBudgetBytes / 2 - 100]);
        }
        Assert.Equal([true, false, true], new[] { "a", "b", "c" }.Select(name => OnlineCache.TryReadBlob("ghosts", name, out _)));

        string[] cached = Directory.GetFiles(Scratch, "*.bin", SearchOption.AllDirectories);
        // Overwrites the first byte of each remaining file and leaves its length alone, so the
        // damage must be found in the content.
        foreach (string file in cached)
        {
            using FileStream blob = File.OpenWrite(file);
            blob.WriteByte(1);
        }
        Assert.Equal((2, false), (cached.Length, OnlineCache.TryReadBlob("ghosts", "a", out _)));
    }

    [Theory]
    [InlineData("""{"items":["torn""")]
    [InlineData("""{"itels":["torn"]}""")]
    public void AnOutboxNeverWritesOverWhatItCouldNotRead(string damaged)
    {
        string file = Path.Combine(Scratch, "outbox.json");
        // Each call opens a new outbox on the same file, as a restart would.
        Outbox<string> Open() => new(file, Scratch, _ => { });
        File.WriteAllText(file, damaged);
        Open().Add("first");
        Assert.Contains("torn", File.ReadAllText(Assert.Single(Directory.GetFiles(Scratch, "*.damaged-*"))));

        // Waits for writes still under way, or the next outbox could open the file before they are
        // in it.
        LateFlush.Finish();
        Outbox<string> outbox = Open();
        // The file is locked while this is added, so the entry cannot be written yet. It must stay
        // in memory and reach the disk with the third.
        using (File.Open(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) outbox.Add("second");
        outbox.Add("third");
        LateFlush.Finish();
        Assert.Equal(["first", "second", "third"], Open().Items);
    }

    /// <summary>
    /// The masked value keeps a length and an id, so equal secrets can be matched in a log without
    /// being shown. A line break becomes a space, and a value cut off before its closing quote is
    /// still masked.
    /// </summary>
    [Theory]
    [InlineData("""{"access_token":"abc","x":1}""", """{"access_token":"<access_token len 3, id ba7816bf>","x":1}""")]
    [InlineData("{\"ticket\" :\n \"abc\"}", """{"ticket" :  "<ticket len 3, id ba7816bf>"}""")]
    [InlineData("""{"provider_refresh_token":"abc""", """{"provider_refresh_token":"<provider_refresh_token len 3, id ba7816bf>""")]
    public void SecretsAreMaskedInTheLog(string body, string logged) => Assert.Equal(logged, SupabaseLog.Body(body));

    /// <summary>
    /// Three parts weigh 1,000,000, 1,000 and 1, so 1.2.3b7 gives 1,002,003 with its suffix
    /// ignored. A part that does not start with a digit or is empty counts as 0, 1000 is capped at
    /// 999, and a fourth part is left out.
    /// </summary>
    [Theory]
    [InlineData("1.2.3b7", 1_002_003)]
    [InlineData("v1.1000", 999_000)]
    [InlineData("1..3.4", 1_000_003)]
    public void VersionsBecomeBuildNumbers(string version, int build) => Assert.Equal(build, ClientBuild.Parse(version));

    /// <summary>
    /// Stands still until a test moves it, in either direction, so ages come out exact.
    /// </summary>
    sealed class Clock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = DateTimeOffset.UtcNow;

        public override DateTimeOffset GetUtcNow() => Now;
    }
}
