/*
 * Checks that progress survives crashes, damaged files, account changes and a choice between local
 * and cloud copies. The constructor commits cash 1 and then 2, so the previous file holds 1 and
 * the main file 2, and the amount found after a load tells which file it came from. Tests then
 * damage files or stop a write at a SaveFaultPoint and reopen the folder with Restart. Tests with
 * notices go through BootWithPopups, which must come after the damage, and use InFrame to run work
 * inside the game loop.
 */
namespace Vantor.Tests.Save;

public sealed class SaveRecoveryTests : SaveTest
{
    const string Alice = "aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa", Bob = "0123456789abcdef0123456789abcdef";

    public SaveRecoveryTests()
    {
        SetCash(1);
        SetCash(2);
    }

    /// <summary>
    /// Archives lie in subfolders, hence the recursive search. GetFiles throws if the folder is
    /// missing, so read this only after something has been archived.
    /// </summary>
    static string[] Archived => Directory.GetFiles(Path.Combine(Folder, "Unreadable"), "*", SearchOption.AllDirectories);

    [Fact]
    public void AKilledProcessLosesNoCommit()
    {
        var test = new KillTest(Path.Combine(Scratch, "killed"));
        for (int round = 0; round < 16; round++) test.RunRound();
        // Faults are looked at after the last round, so a failure shows what all sixteen rounds
        // found.
        Assert.Empty(test.Faults);
    }

    /// <summary>
    /// Once the candidate is completely written, a restart finishes the commit and loads 3. Before
    /// that point the interrupted commit is lost and 2 stays.
    /// </summary>
    [Theory]
    [InlineData(SaveFaultPoint.BeforeCandidateWrite, SaveLoadStatus.LoadedMain, 2)]
    [InlineData(SaveFaultPoint.DuringCandidateWrite, SaveLoadStatus.LoadedMain, 2)]
    [InlineData(SaveFaultPoint.AfterCandidateWrite, SaveLoadStatus.RecoveredCandidate, 3)]
    [InlineData(SaveFaultPoint.AfterVerification, SaveLoadStatus.RecoveredCandidate, 3)]
    [InlineData(SaveFaultPoint.DuringRotation, SaveLoadStatus.RecoveredCandidate, 3)]
    [InlineData(SaveFaultPoint.BeforePromotion, SaveLoadStatus.RecoveredCandidate, 3)]
    public void ACrashAtAnyStepLeavesTwoWholeGenerations(SaveFaultPoint crash, SaveLoadStatus status, int cash)
    {
        Live.FaultInjector = CrashAt(crash);
        Assert.Throws<SaveFaultInjectedException>(() => SetCash(3));

        var restarted = Restart();
        Assert.Equal((status, cash), (restarted.LoadStatus, restarted.Root.story.cash));
        // Main and previous must again be one commit apart, for example 3 and 2, whichever step
        // was interrupted.
        Assert.Equal((cash, cash - 1), (CashIn(Live.MainPath), CashIn(Live.PreviousPath)));
        Assert.False(File.Exists(Live.CandidatePath));
    }

    [Theory]
    [InlineData("cut", "truncated")]
    [InlineData("flipped", "hash")]
    [InlineData("foreign", "other")]
    [InlineData("invalid", "structure")]
    public void ADamagedMainFileIsSetAsideAndThePreviousOneLoaded(string damage, string category)
    {
        byte[] sound = File.ReadAllBytes(Live.MainPath);
        // The cases differ in how far decoding gets: 100 bytes are too few, an inverted last byte
        // breaks the hash, plain text is no container, and cash -1 is well encoded but fails
        // validation.
        byte[] damaged = damage switch
        {
            "cut" => sound[..100],
            "flipped" => [.. sound[..^1], (byte)~sound[^1]],
            "foreign" => "a shopping list"u8.ToArray(),
            _ => Generation(cash: -1),
        };
        File.WriteAllBytes(Live.MainPath, damaged);

        Assert.Equal(SaveLoadStatus.RecoveredPrevious, Restart().LoadStatus);
        Assert.Contains("save_local_recovered_previous " + category, Reports);
        Assert.Equal(damaged, File.ReadAllBytes(Live.CorruptMainPath));
        // The damaged main file must not rotate into the previous slot, or it would push out the
        // sound copy that was just used. So both slots end with 1.
        Assert.Equal((1, 1), (CashIn(Live.MainPath), CashIn(Live.PreviousPath)));
    }

    [Fact]
    public void ASaveThatAnotherProgramHoldsIsWaitedForAndNeverTakenForDamaged()
    {
        var held = new FileStream(Live.MainPath, FileMode.Open, FileAccess.Read, FileShare.None);
        // The previous file is sound, yet it must not be loaded in place of a main file that is
        // merely locked, since that would drop the last commit.
        Assert.Equal((SaveLoadStatus.Unrecoverable, false), (Restart().LoadStatus, File.Exists(Live.CorruptMainPath)));
        Assert.Single(TakeErrors());

        // Restart blocks this thread while it waits for the file, so the handle has to be released
        // from another one.
        new Thread(() =>
        {
            Thread.Sleep(200);
            held.Dispose();
        }).Start();
        Assert.Equal((SaveLoadStatus.LoadedMain, 2), (Restart().LoadStatus, Live.Root.story.cash));
    }

    [Theory]
    [InlineData(SaveFaultPoint.DuringCandidateWrite)]
    [InlineData(SaveFaultPoint.AfterVerification)]
    [InlineData(SaveFaultPoint.BeforePromotion)]
    public void ACrashDuringARecoveryLosesNeitherTheSoundFileNorTheDamagedOne(SaveFaultPoint crash)
    {
        File.WriteAllText(Live.MainPath, "ruined");
        // Restart would load at once, so the coordinator is built by hand to have the injector in
        // place before Load.
        var recovering = new SaveCoordinator(Folder, "test") { FaultInjector = CrashAt(crash) };
        Assert.Throws<SaveFaultInjectedException>(recovering.Load);
        // The first recovery broke off at the given step, and the second must still find the 1
        // from the previous file and keep the ruined text.
        Assert.Equal((1, "ruined"), (Restart().Root.story.cash, File.ReadAllText(Live.CorruptMainPath)));
    }

    [Fact]
    public void AListenerToTheFirstLoadSeesTheSaveThatIsBeingLoaded()
    {
        File.WriteAllText(Live.MainPath, "ruined");
        GameLoop.Reset();
        HashSet<SaveCoordinator> seen = [];
        // Reading Live from within the load must return the coordinator that is loading. If it
        // were not yet current, this would open a second one and the set would hold another
        // instance.
        void Look(string name, SaveTelemetry.Field[] fields) => seen.Add(Live);
        SaveTelemetry.Emitted += Look;
        // The reset makes this the first use of the save, so the load and its reports happen while
        // Look is listening.
        var opened = Live;
        SaveTelemetry.Emitted -= Look;
        Assert.Same(opened, Assert.Single(seen));
    }

    [Fact]
    public void AStrayCandidateOfAnotherSaveIsNotBelieved()
    {
        // Its revision 40 is ahead of the live save, but its lineage is "elsewhere", so a higher
        // revision alone must not win.
        File.WriteAllBytes(Live.CandidatePath, Generation(cash: 99));
        Assert.Equal(2, Restart().Root.story.cash);
        // Written again so that the second half does not depend on whether the restart left the
        // candidate in place. With the main file gone, the previous 1 must still be preferred to
        // 99.
        File.WriteAllBytes(Live.CandidatePath, Generation(cash: 99));
        File.Delete(Live.MainPath);
        Assert.Equal(1, Restart().Root.story.cash);
    }

    [Fact]
    public void ANewerSaveIsNeverWrittenOver()
    {
        byte[] newer = Generation(cash: 7, envelope => envelope.schemaVersion = 2);
        File.WriteAllBytes(Live.MainPath, newer);
        var notices = BootWithPopups();

        SetCash(3);
        GameLoop.AdvanceFor(0.1f);
        // Both calls must refuse: the second runs only after the first has returned false, and a
        // true from either fails the assertion.
        Assert.False(Live.ResetToFresh(out _) || Live.StartOverFromUnreadable(out _));
        Assert.Equal("UPDATE REQUIRED", Assert.Single(notices).Title);
        Assert.Equal(newer, File.ReadAllBytes(Live.MainPath));
        Assert.Contains("save_load_failed UnsupportedNewer newer_schema", Reports);
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void AnUnreadableSaveWaitsForThePlayerAndIsThenKeptAside()
    {
        DestroyBothGenerations();
        var notices = BootWithPopups();
        // Until the player has decided there is no save to write to, so a durable transaction has
        // to report failure.
        Assert.False(SaveCoordinator.TransactDurable(SaveReason.Debug, () => SetCash(5)));

        // The first button only leads to a second notice, whose confirming button lacks the "A".
        // Going back from there must leave the ruined file untouched.
        Press("START A NEW GAME");
        Press("BACK");
        Assert.Equal("ruined", File.ReadAllText(Live.MainPath));
        Press("START A NEW GAME");
        Press("START NEW GAME");

        Assert.Equal((1, 0), (Restart().Head.revision, CashIn(Live.MainPath)));
        Assert.Equal(["ruined", "ruined"], Archived.Select(File.ReadAllText));
        Assert.Single(TakeErrors());

        void Press(string label)
        {
            // A frame is run first so that a notice that is due has been added. Single then throws
            // if the latest notice has no such button.
            GameLoop.Advance();
            notices[^1].Buttons.Single(button => button.Label == label).Choose();
        }
    }

    [Fact]
    public void AnUnreadableSaveWaitsForASlowCloudThatHasACopy()
    {
        var cloud = new FakeCloudStore(null);
        // The save is claimed under the fingerprint of provider "test" and player "p", so the
        // cloud copy made next belongs to the account that signs in below.
        Assert.True(Live.TryClaim(CloudSyncCoordinator.Fingerprint("test", "p"), out _));
        cloud.Put("p", File.ReadAllBytes(Live.MainPath));
        DestroyBothGenerations();
        var notices = BootWithPopups();
        // One source holds up the sync at the start and the other the sync on focus, so the test
        // decides when each read ends.
        TaskCompletionSource start = new(), focus = new();
        var provider = new TestCloudSaveProvider(cloud, "p") { Slowness = start.Task };
        InFrame(() => Scenes.Find<CloudSyncRuntime>().Use(provider), CloudSyncRuntime.SyncNow);
        // While the cloud is still being read, the player must not be asked, as the restore option
        // could not be offered yet.
        Assert.Empty(notices);
        InFrame(start.SetResult);

        // The tap that chooses also brings the window to the front, and with that begins a sync.
        provider.Slowness = focus.Task;
        // The sync comes first, so the choice is made while that sync is still waiting on focus.
        InFrame(CloudSyncRuntime.SyncNow, Assert.Single(notices).Buttons.Single(button => button.Label == "RESTORE FROM CLOUD").Choose);
        InFrame(focus.SetResult);
        Assert.Equal((SaveLoadStatus.LoadedMain, 2), (Live.LoadStatus, Data.story.cash));
        Assert.Single(TakeErrors());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ANewGameInPlaceOfAnUnreadableOneIsNotReplacedUnasked(bool cloudIsThere)
    {
        // Gold marks the old game: 5 stands for the cloud copy and 0 for the new game. It is set
        // before SetCash so that the same commit carries it.
        Data.club.gold = 5;
        SetCash(2);
        var cloud = new FakeCloudStore(null);
        Assert.True(Live.TryClaim(CloudSyncCoordinator.Fingerprint("test", "p"), out _));
        cloud.Put("p", File.ReadAllBytes(Live.MainPath));
        DestroyBothGenerations();
        var notices = BootWithPopups();
        var provider = new TestCloudSaveProvider(cloud, "p") { Available = cloudIsThere };
        InFrame(() => Scenes.Find<CloudSyncRuntime>().Use(provider));
        InFrame(notices[^1].Buttons.Single(button => button.Label == "START A NEW GAME").Choose);
        InFrame(notices[^1].Buttons.Single(button => button.Label == "START NEW GAME").Choose);

        provider.Available = true;
        // Enough time for the runtime to sync by itself. Without being asked it may only report a
        // conflict, with the new game kept and the old one offered as a cloud option.
        GameLoop.AdvanceFor(25f);
        Assert.Equal((0, CloudSyncStatus.ConflictPending), (Data.club.gold, CloudSyncRuntime.Coordinator.Status));
        Assert.Equal(5, Assert.Single(CloudSyncRuntime.Coordinator.PendingConflict.CloudOptions).Summary.Gold);
        Assert.Single(TakeErrors());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void LeavingTheGameWhileASlowCloudIsReadStillUploadsTheLastChange(bool closing)
    {
        var cloud = new FakeCloudStore(null);
        TaskCompletionSource slow = new();
        CloudSyncRuntime.Boot();
        Scenes.Find<CloudSyncRuntime>().Use(new TestCloudSaveProvider(cloud, "p") { Slowness = slow.Task });
        Data.story.initialized = true;
        SetCash(7);
        // No frame is advanced after this, so the cloud is released only if shutting down or
        // pausing itself works through the posted actions. Otherwise the upload would not be there
        // when the call returns.
        MainThread.Post(slow.SetResult);
        if (closing) Application.ShutDown();
        else Application.SetPaused(true);
        Assert.Equal(7, SaveSerializer.Decode(Assert.Single(cloud.Versions("p"))).Data.story.cash);
    }

    [Fact]
    public void AnUnreadableSaveCanBeRestoredFromACopy()
    {
        DestroyBothGenerations();
        var save = Restart();
        // A copy one byte short is refused, and the refusal must leave the save open to another
        // attempt.
        Assert.False(save.TryRestoreUnreadableFrom(Generation(cash: 9)[..^1], out _));
        Assert.True(save.TryRestoreUnreadableFrom(Generation(cash: 9), out _));
        // The commit id is still "theirs", so the copy was taken over as it is and not saved as a
        // new commit. The two archived files are the ruined generations.
        Assert.Equal(("theirs", 9, 2), (Restart().Head.commitId, CashIn(save.MainPath), Archived.Length));
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void ImportResetAndAdoptionEachLeaveTheirOwnHistory()
    {
        var before = Live.Head;
        Assert.True(Live.TryImport(Generation(cash: 9), out _));
        // An import continues the present lineage with the next revision. A reset starts a new
        // lineage at revision 1 whose parent is the old head, and an adoption takes on the foreign
        // lineage and its revision 40.
        Assert.Equal((before.lineageId, before.revision + 1, 9), (Live.Head.lineageId, Live.Head.revision, Data.story.cash));

        before = Live.Head;
        Assert.True(Live.ResetToFresh(out _));
        Assert.NotEqual(before.lineageId, Live.Head.lineageId);
        Assert.Equal((before.commitId, 1, 0), (Live.Head.parentCommitId, Live.Head.revision, Data.story.cash));

        Assert.True(Live.TryAdoptGeneration(Generation(cash: 4), SaveReason.CloudDownload, out _));
        Assert.Equal(("elsewhere", 40, 4), (Restart().Head.lineageId, Live.Head.revision, Data.story.cash));
    }

    [Fact]
    public void ArchivesOfTheSameSecondKeepEachOther()
    {
        for (byte version = 0; version < 3; version++) Assert.True(Live.TryArchiveUnreadableCloud([[version]], out _));
        // Each archive holds its version number as a single byte, so a lost or overwritten one
        // would be missing here. The bytes are sorted because the order of a directory listing is
        // not fixed.
        Assert.Equal<byte>([0, 1, 2], Archived.SelectMany(File.ReadAllBytes).Order());
        Assert.True(Live.TryWriteConflictBackup(Generation(cash: 8), out _));
        // A backup that does not decode must leave the earlier one in place, so 8 is still there
        // afterwards.
        Assert.False(Live.TryWriteConflictBackup([1, 2, 3], out _));
        Assert.Equal(8, CashIn(Live.ConflictBackupPath));
    }

    [Fact]
    public void EachAccountKeepsItsOwnSave()
    {
        Assert.True(Live.TryClaim(Alice, out _));
        Assert.False(Live.TryClaim(Bob, out _));
        // Three characters are replaced by three, so the name has the length of a proper account
        // and cannot be refused for its length.
        Assert.False(SaveCoordinator.SwitchAccount("../" + Bob[3..], out _));

        Assert.True(SaveCoordinator.SwitchAccount(Bob, out _));
        Assert.Equal(0, Data.story.cash);
        SetCash(50);
        // Restart is given just the root folder, so it has to find Bob's folder from the record of
        // the last account.
        Assert.Equal((Path.Combine(Folder, "accounts", Bob), Bob, 50), (Restart().Directory, Restart().Owner, Restart().Root.story.cash));

        Assert.True(SaveCoordinator.SwitchAccount(Alice, out _));
        Assert.Equal((Folder, 2), (Restart().Directory, Data.story.cash));
    }

    [Fact]
    public void AnotherAccountsSaveInAFolderIsMovedAside()
    {
        string folder = Directory.CreateDirectory(Path.Combine(Folder, "accounts", Bob)).FullName;
        File.WriteAllBytes(Path.Combine(folder, SaveSchema.MainFileName), Generation(cash: 9, envelope => envelope.ownerAccount = Alice));
        Assert.True(SaveCoordinator.SwitchAccount(Bob, out _));
        // Bob must get an empty save of his own, neither Alice's 9 nor a refusal.
        Assert.Equal((Bob, 0), (Live.Head.ownerAccount, Data.story.cash));
        string archive = Assert.Single(Directory.GetDirectories(Path.Combine(folder, "Unreadable"), "*_other_account"));
        Assert.Equal(9, CashIn(Path.Combine(archive, SaveSchema.MainFileName)));
    }

    public override void Dispose()
    {
        // The handler is static and would otherwise still collect notices in the next test.
        SaveRuntime.PresentNotice = null;
        base.Dispose();
    }

    static void InFrame(params Action[] work)
    {
        // The actions run in the order given, which callers rely on when one has to start before
        // another.
        Array.ForEach(work, MainThread.Post);
        GameLoop.AdvanceFor(0.1f);
    }

    static Action<SaveFaultPoint> CrashAt(SaveFaultPoint crash) => point =>
    {
        if (point == crash) throw new SaveFaultInjectedException(point);
    };

    /// <summary>
    /// Reads the file directly, past the coordinator, so it shows what is on disk and works only
    /// for a file that decodes.
    /// </summary>
    static int CashIn(string path) => SaveSerializer.Decode(File.ReadAllBytes(path)).Data.story.cash;

    static void DestroyBothGenerations()
    {
        File.WriteAllText(Live.MainPath, "ruined");
        File.WriteAllText(Live.PreviousPath, "ruined");
    }

    static List<SaveNotice> BootWithPopups()
    {
        List<SaveNotice> notices = [];
        // The reset makes the runtime load the files as the test left them. The handler must be
        // set before Boot, or a notice raised while booting would be missed. The returned list
        // goes on growing as later notices arrive.
        GameLoop.Reset();
        SaveRuntime.PresentNotice = notices.Add;
        SaveRuntime.Boot();
        CloudSyncRuntime.Boot();
        return notices;
    }
}
