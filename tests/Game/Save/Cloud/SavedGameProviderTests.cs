/*
 * Holds the Google Play and Game Center providers to the same rules by running both over a folder
 * shared by two computers. Device builds a signed-in provider for one service and one computer,
 * and Read, Write and Settle wait for its answers. What a device may write depends on what it has
 * read, so the order of those calls is what the tests are about. WriteApart goes round the
 * providers to leave versions side by side, and FolderSavedGames turns Game Center's fetch, save
 * and resolve into operations on the folder.
 */
namespace Vantor.Tests.Save;

/// <summary>What holds for every saved-game service. Each runs over the same shared folder here.</summary>
public sealed class SavedGameProviderTests : SaveTest
{
    const string Snapshots = "google_play_games", SavedGames = "game_center", Player = "somebody";

    static readonly CloudWriteMetadata About = new("commit", 1, 60, "Level 1 · 1 cars");

    readonly Dictionary<int, byte[]> made = [];

    [Theory]
    [InlineData(Snapshots)]
    [InlineData(SavedGames)]
    public void NothingIsWrittenOverThatWasNotRead(string service)
    {
        SavedGameProvider ann = Device(service, "ann"), bob = Device(service, "bob");
        // Even an empty cloud has to be read first. The refusal turns into Ok once a read has
        // found NoSave.
        Assert.Equal(CloudWriteStatus.Conflict, Write(ann, Made(1)).Status);
        Assert.Equal(CloudReadStatus.NoSave, Read(ann).Status);
        Assert.Equal(CloudWriteStatus.Ok, Write(ann, Made(1)).Status);
        Assert.Equal(Made(1), Read(bob).Bytes);
        // Ann's own successful write counts as seen, so she needs no read in between. Bob has seen
        // only save 1 and is refused below until he reads again.
        Assert.Equal(CloudWriteStatus.Ok, Write(ann, Made(2)).Status);
        Assert.Equal("the cloud save changed since it was read", Write(bob, Made(3)).Error);
        Assert.Equal(Made(2), Read(bob).Bytes);
    }

    [Theory]
    [InlineData(Snapshots)]
    [InlineData(SavedGames)]
    public void VersionsMadeApartAreSettledOnlyAsTheyWereSeen(string service)
    {
        SavedGameProvider ann = Device(service, "ann"), bob = Device(service, "bob");
        WriteApart("ann", 1);
        WriteApart("bob", 2);
        Assert.Equal((CloudReadStatus.ProviderConflict, 2), (Read(ann).Status, Read(ann).ConflictVersions.Count));
        // Ann has just read both versions, yet a plain write is still refused. While several
        // versions stand open, only Settle may replace them.
        Assert.Equal(CloudWriteStatus.Conflict, Write(ann, Made(5)).Status);

        // Arrives after Ann's last read, so settling now would drop a version she never saw.
        // Reading again is what allows the same step.
        WriteApart("bob", 3);
        Assert.Equal("a new version reached the cloud", Settle(ann, Made(1)).Error);
        Read(ann);
        Assert.Equal(CloudWriteStatus.Ok, Settle(ann, Made(3)).Status);
        Assert.Equal(Made(3), Read(bob).Bytes);
        Assert.Equal(CloudWriteStatus.Ok, Write(ann, Made(4)).Status);
        // Bob last read 3 as the only version and Ann has since written 4. He has no conflict to
        // settle, and his candidate must not replace hers.
        Assert.Equal(CloudWriteStatus.Conflict, Settle(bob, Made(1)).Status);
    }

    [Theory]
    [InlineData(Snapshots)]
    [InlineData(SavedGames)]
    public void WhatCannotBeStoredIsRefusedAtOnce(string service)
    {
        SavedGameProvider ann = Device(service, "ann");
        Read(ann);
        Assert.Equal("empty save", Write(ann, []).Error);
        // The limit is 3 × 1024 × 1024 = 3,145,728 bytes. One byte more is refused, and exactly
        // that many are accepted.
        Assert.Equal("save is 3,145,729 bytes, over the platform limit", Write(ann, new byte[SavedGameProvider.PlatformMaxBytes + 1]).Error);
        Assert.Equal(CloudWriteStatus.Ok, Write(ann, new byte[SavedGameProvider.PlatformMaxBytes]).Status);
        Assert.Equal("nothing chosen", Settle(ann, null).Error);

        // Takes the shared folder away beneath a provider that is already signed in. Either status
        // will do, as long as the calls return one and do not throw.
        Directory.Delete(Path.Combine(Scratch, "shared"), recursive: true);
        Assert.True(Read(ann).Status is CloudReadStatus.Unavailable or CloudReadStatus.Timeout);
        Assert.True(Write(ann, Made(1)).Status is CloudWriteStatus.Unavailable or CloudWriteStatus.Timeout);
    }

    [Fact]
    public async Task AConflictIsSettledOnceByItsOwnResolver()
    {
        WriteApart("ann", 1);
        WriteApart("bob", 2);
        var snapshots = new PlayGamesSnapshots(FolderOf("ann"), Player);
        SnapshotConflict conflict = (await snapshots.OpenAsync(SavedGameProvider.SlotName)).Conflict;
        Assert.Equal(Made(2), (await snapshots.ResolveAsync(conflict, originalSide: false, Made(2), About)).Bytes);
        // The first call used up the resolver that belongs to this conflict, so the same conflict
        // object cannot be settled twice.
        Assert.Equal("no resolver", (await snapshots.ResolveAsync(conflict, originalSide: false, Made(1), About)).Error);
    }

    /// <summary>The same bytes each time, although a new save notes the moment it is made.</summary>
    byte[] Made(int cash) => made.TryGetValue(cash, out byte[] save)
        ? save
        : made[cash] = Generation(cash, envelope => envelope.commitId = $"commit {cash}");

    static CloudReadResult Read(SavedGameProvider provider) => provider.ReadHeadAsync(default).Result;

    static CloudWriteResult Write(SavedGameProvider provider, byte[] bytes) => provider.WriteAsync(bytes, About, default).Result;

    static CloudWriteResult Settle(SavedGameProvider provider, byte[] bytes) => provider.ResolveProviderConflictAsync(
        CloudCandidate.TryCreate(bytes, CloudCandidateSource.Cloud, out _), About, default).Result;

    SaveFolder FolderOf(string computer) =>
        new(Directory.CreateDirectory(Path.Combine(Scratch, "shared")).FullName, computer, Path.Combine(Scratch, computer));

    /// <summary>As a computer does that has not seen what the others wrote.</summary>
    void WriteApart(string computer, int cash) => FolderOf(computer).Write(SavedGameProvider.SlotName, [], Made(cash), "", 0);

    SavedGameProvider Device(string service, string computer)
    {
        SavedGameProvider provider = service == Snapshots
            ? new GooglePlayCloudSaveProvider(new PlayGamesSnapshots(FolderOf(computer), Player))
            : new GameKitCloudSaveProvider(new FolderSavedGames(FolderOf(computer)));
        bool signedIn = false;
        ((ICloudSignIn)provider).SignIn(answer => signedIn = answer);
        Assert.True(signedIn);
        return provider;
    }

    sealed class FolderSavedGames(SaveFolder folder) : IGameKitSavedGames
    {
        /// <summary>
        /// What the last fetch saw. SaveAsync passes it on as the versions to replace, so one that
        /// arrived later is not among them.
        /// </summary>
        FolderSave[] fetched = [];

        public event Action SavedGamesChanged
        {
            add { }
            remove { }
        }

        public bool IsConfigured => true;
        public bool IsAuthenticated => true;
        public string PlayerId => Player;
        /// <summary>
        /// Deleting the shared root is how a test cuts this service off.
        /// </summary>
        public bool HasNetwork => Directory.Exists(folder.Root);

        public void SignIn(Action<bool> done) => done(true);

        public void RequestIdentityVerification(Action<GameCenterIdentityProof> done) => done(null);

        public Task<GameKitFetchResult> FetchAsync(string name)
        {
            fetched = folder.Open(name);
            return Task.FromResult(new GameKitFetchResult
            {
                Versions = [.. fetched.Select(save => new GameKitSavedGameVersion(save, save.Bytes))],
            });
        }

        public Task<GameKitStatus> SaveAsync(string name, byte[] bytes) => ResolveAsync(fetched, bytes);

        /// <summary>
        /// The objects are the FolderSave values that FetchAsync handed out as handles. Cast throws
        /// on anything else.
        /// </summary>
        public Task<GameKitStatus> ResolveAsync(IReadOnlyList<object> conflicting, byte[] bytes)
        {
            folder.Write(SavedGameProvider.SlotName, [.. conflicting.Cast<FolderSave>()], bytes, "", 0);
            return Task.FromResult(GameKitStatus.Ok);
        }
    }
}
