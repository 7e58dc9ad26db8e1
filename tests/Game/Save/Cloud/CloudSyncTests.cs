/*
 * Drives a CloudSyncCoordinator through uploads, downloads, conflicts and failures, then compares
 * the reported status with the cash on the device and in the cloud. Play changes the device's
 * save, Elsewhere builds a successor of a cloud save, cloud.Put places it without the device
 * knowing, and Sync or Choose runs the coordinator to its end. Play(1) followed by Sync gives both
 * sides a commit in common, from which a test lets them part. The store and the provider outlive a
 * coordinator: Relaunch replaces only sync, so what the next one knows must come from the save
 * folder or the cloud.
 */
namespace Vantor.Tests.Save;

/// <summary>One device and a cloud whose troubles can be switched on. Cash tells the saves apart, and gold makes one count.</summary>
public sealed class CloudSyncTests : SaveTest
{
    const string Player = "p-1";

    readonly FakeCloudStore cloud = new();
    readonly TestCloudSaveProvider provider;
    CloudSyncCoordinator sync;

    public CloudSyncTests()
    {
        provider = new TestCloudSaveProvider(cloud, Player);
        Relaunch();
    }

    /// <summary>
    /// Reading this is a check in itself. Assert.Single fails when the cloud holds no version or
    /// several, so a comparison with InCloud also shows that a provider conflict has been settled
    /// down to one save.
    /// </summary>
    int InCloud => SaveSerializer.Decode(Assert.Single(cloud.Versions(Player))).Data.story.cash;

    /// <summary>Where each side stands after a sync, by what each had done since they last agreed.</summary>
    [Theory]
    [InlineData("agreed", "nothing", "nothing", CloudSyncStatus.Synced, 1, 1)]
    [InlineData("agreed", "played", "nothing", CloudSyncStatus.Synced, 2, 2)]
    [InlineData("agreed", "nothing", "played", CloudSyncStatus.Synced, 3, 3)]
    [InlineData("agreed", "played", "played", CloudSyncStatus.ConflictPending, 2, 3)]
    [InlineData("agreed", "nothing", "new game", CloudSyncStatus.ConflictPending, 1, 4)]
    [InlineData("agreed", "nothing", "blank", CloudSyncStatus.Synced, 1, 1)]
    [InlineData("forgotten", "played", "played", CloudSyncStatus.ConflictPending, 2, 3)]
    [InlineData("forgotten", "played", "blank", CloudSyncStatus.Synced, 2, 2)]
    [InlineData("forgotten", "blank", "played", CloudSyncStatus.Synced, 3, 3)]
    public void ASyncKeepsWhatCountsAndAsksWhenBothDo(
        string past, string here, string there, CloudSyncStatus status, int local, int remote)
    {
        Play(1);
        Sync();
        // Taken before either side moves on, so that what Elsewhere builds from it names the
        // agreed commit as its parent, whatever is played here in the meantime.
        byte[] agreed = cloud.Versions(Player)[0];
        // Removes the stored record of the last agreement. The two sides must then be judged by
        // the saves themselves: a blank one gives way, and two played ones lead to a question.
        if (past == "forgotten") File.Delete(Path.Combine(Folder, CloudSyncStateStore.FileName));
        if (here == "played") Play(2);
        if (here == "blank") Play(0, gold: 0);
        if (there == "played") cloud.Put(Player, Elsewhere(agreed, cash: 3));
        // The other lineage matters more than the parent commit. Although nothing was done here,
        // the device is asked and stays at 1 instead of moving to 4.
        if (there == "new game") cloud.Put(Player, Elsewhere(agreed, cash: 4, envelope => envelope.lineageId = "another"));
        // Without gold this save does not count despite its cash of 5, so the sync puts the
        // device's 1 or 2 back over it without a question.
        if (there == "blank") cloud.Put(Player, Elsewhere(agreed, cash: 5, envelope => envelope.lineageId = "another", gold: 0));

        // Tuple members are evaluated from left to right, so Sync() has ended before either cash
        // is read. Put later in the tuple, it would leave the test looking at the state before the
        // sync.
        Assert.Equal((status, local, remote), (Sync(), Data.story.cash, InCloud));
    }

    [Theory]
    [InlineData(CloudChoice.KeepThisDevice, 2, 3)]
    [InlineData(CloudChoice.UseCloud, 3, 2)]
    public void TheSaveThatIsNotChosenStaysAsABackup(CloudChoice choice, int kept, int lost)
    {
        Branch();
        Assert.Equal(CloudResolveOutcome.Resolved, Choose(choice));
        // With Sync() last, both sides are read straight after the choice. They must agree
        // already, and the sync only confirms that nothing is left to settle.
        Assert.Equal((kept, kept, CloudSyncStatus.Synced), (Data.story.cash, InCloud, Sync()));
        Assert.Equal(lost, SaveSerializer.Decode(File.ReadAllBytes(Live.ConflictBackupPath)).Data.story.cash);
        Assert.Contains($"cloud_conflict_resolved test Branch:{choice}", Reports);
        Assert.Equal(CloudResolveOutcome.NoConflict, Choose(choice));
    }

    [Fact]
    public void AChoiceIsOnlyCarriedOutOnWhatThePlayerWasShown()
    {
        Branch();
        // A branch cannot be put off: NotNow fails here, whereas for an unreadable cloud save it
        // is accepted and pauses the sync.
        Assert.Equal(CloudResolveOutcome.Failed, Choose(CloudChoice.NotNow));
        // Swaps the cloud's 3 for 6 after the conflict was shown. The answer was meant for 3, so
        // it comes back Stale, the device keeps 2, and the pending conflict now offers 6.
        cloud.Put(Player, Elsewhere(cloud.Versions(Player)[0], cash: 6));
        Assert.Equal((CloudResolveOutcome.Stale, 2, 6), (Choose(CloudChoice.UseCloud), Data.story.cash, InCloud));
        Assert.Equal(6, Assert.Single(sync.PendingConflict.CloudOptions).Summary.Silver);

        // The cloud moves on in the middle of the upload.
        provider.ConflictOnNextWrite = true;
        // This time the choice fits what was shown, but the write itself meets a conflict. The 6
        // must survive in the cloud and the conflict must stay open for another answer.
        Assert.Equal((CloudResolveOutcome.Stale, 6), (Choose(CloudChoice.KeepThisDevice), InCloud));
        Assert.NotNull(sync.PendingConflict);
    }

    /// <summary>The folder was turned off, and is chosen again while the last of it is still being copied there.</summary>
    [Fact]
    public async Task WhatIsBeingUploadedIsNotReplacedByWhatWasThereBefore()
    {
        Play(1);
        Sync();
        Play(2);
        var answer = new TaskCompletionSource();
        Task<CloudSyncStatus> next = null;
        // Runs inside the first upload, while the device has 2 and the cloud still has 1. It
        // unhooks itself first, so that a further write by this provider would not start yet
        // another coordinator.
        provider.BeforeWrite = () =>
        {
            provider.BeforeWrite = null;
            var slow = new TestCloudSaveProvider(cloud, Player) { Slowness = answer.Task };
            var after = new CloudSyncCoordinator(Live, slow) { Former = sync };
            next = after.SyncAsync(CloudSyncTrigger.Manual);
            Assert.Equal(CloudSyncStatus.Syncing, after.Status);
        };
        // The first upload has to end before the slow provider is released. The second
        // coordinator, which knows the first as Former, must then finish with 2 on both sides and
        // not bring 1 back.
        Sync();
        answer.SetResult();
        Assert.Equal((CloudSyncStatus.Synced, 2, 2), (await next, Data.story.cash, InCloud));
    }

    [Fact]
    public void AChosenCloudSaveDoesNotComeInTheMiddleOfARace()
    {
        Branch();
        // UseCloud replaces the local save, so it depends on this hook. The refusal must leave the
        // conflict pending, because the same choice succeeds once the hook answers true.
        sync.IsSafeToApply = () => false;
        Assert.Equal((CloudResolveOutcome.Failed, 2), (Choose(CloudChoice.UseCloud), Data.story.cash));
        sync.IsSafeToApply = () => true;
        Assert.Equal((CloudResolveOutcome.Resolved, 3), (Choose(CloudChoice.UseCloud), Data.story.cash));
    }

    [Fact]
    public void SeveralVersionsInTheCloudAreOneWhenTheyFollowEachOther()
    {
        Play(1);
        Sync();
        // Both later saves name first as their parent. First and second therefore form a chain
        // that reduces to second, while second and third are siblings that need a decision.
        byte[] first = cloud.Versions(Player)[0], second = Elsewhere(first, cash: 2), third = Elsewhere(first, cash: 3);
        cloud.PutConflict(Player, first, second);
        Assert.Equal((CloudSyncStatus.Synced, 2, 2), (Sync(), Data.story.cash, InCloud));

        cloud.PutConflict(Player, second, third);
        Assert.Equal(CloudSyncStatus.ConflictPending, Sync());
        // The device already holds second, so only third is offered. Option 9 below lies far
        // outside this list of one and still resolves to 3 instead of failing.
        Assert.Equal([3], sync.PendingConflict.CloudOptions.Select(option => option.Summary.Silver));
        Assert.Equal((CloudResolveOutcome.Resolved, 3), (Choose(CloudChoice.UseCloud, option: 9), InCloud));
    }

    [Fact]
    public void AnUnreadableSaveIsRestoredFromTheNewestOfSeveralVersions()
    {
        Play(1);
        Sync();
        byte[] first = cloud.Versions(Player)[0];
        cloud.PutConflict(Player, first, Elsewhere(first, cash: 2));
        // Both files are ruined so that the restart cannot fall back on the previous save. The
        // sync coordinator is then built around the save coordinator that met the damage, and its
        // Root is what the result is read from.
        foreach (string path in new[] { Live.MainPath, Live.PreviousPath }) File.WriteAllText(path, "ruined");
        SaveCoordinator unreadable = Restart();
        sync = new CloudSyncCoordinator(unreadable, provider);
        Assert.Equal((CloudSyncStatus.ConflictPending, CloudConflictKind.LocalUnreadable), (Sync(), sync.PendingConflict.Kind));
        Assert.Equal((CloudResolveOutcome.Resolved, 2, 2), (Choose(CloudChoice.UseCloud), unreadable.Root.story.cash, InCloud));
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void AGameThatWasOnlyLeftOpenOnTwoComputersIsNoReasonToAsk()
    {
        Play(1);
        Sync();
        SaveDecodeResult there = SaveSerializer.Decode(cloud.Versions(Player)[0]);
        there.Data.profile.totalPlaySeconds += 100;
        (there.Envelope.parentCommitId, there.Envelope.commitId) = (there.Envelope.commitId, "elsewhere");
        byte[] elsewhere = SaveSerializer.Encode(there.Data, there.Envelope);
        cloud.Put(Player, elsewhere);
        // From the common commit the other computer gained 100 seconds and this one 50, with
        // nothing else changed on either.
        Data.profile.totalPlaySeconds += 50;
        Live.MarkChanged(SaveReason.Debug);
        // The expected value is evaluated first, so Live.Head is the commit from before the sync.
        // That commit must end up in the cloud unasked, although the other side has the longer
        // play time.
        Assert.Equal((CloudSyncStatus.Synced, Live.Head.commitId), (Sync(), SaveSerializer.PeekEnvelope(cloud.Versions(Player)[0]).commitId));

        cloud.PutConflict(Player, elsewhere, Live.ExportCommitted());
        Assert.Equal((CloudSyncStatus.Synced, Live.Head.commitId), (Sync(), SaveSerializer.PeekEnvelope(Assert.Single(cloud.Versions(Player))).commitId));

        // Somebody plays on the other while this one still stands there.
        (there.Envelope.parentCommitId, there.Envelope.commitId) = ("elsewhere", "played");
        // This commit follows "elsewhere" and not the device's own, so by descent the two have
        // branched. Only the cash of 9 is progress, and the device has merely gained time again,
        // so 9 is taken without asking.
        there.Data.story.cash = 9;
        cloud.Put(Player, SaveSerializer.Encode(there.Data, there.Envelope));
        Data.profile.totalPlaySeconds += 50;
        Live.MarkChanged(SaveReason.Debug);
        Assert.Equal((CloudSyncStatus.Synced, 9, 9), (Sync(), Data.story.cash, InCloud));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnUploadWhoseAnswerWasLostIsKnownAgain(bool first)
    {
        Play(1);
        if (!first) Sync();
        Play(2);
        // The save reaches the cloud before the exception does, so the upload has happened while
        // the coordinator sees only an error.
        provider.BeforeWrite = () =>
        {
            cloud.Put(Player, Live.ExportCommitted());
            throw new IOException("cut off");
        };
        Assert.Equal((CloudSyncStatus.Error, "cut off"), (Sync(), sync.LastError));
        provider.BeforeWrite = null;
        // A new coordinator must recognise the 2 in the cloud as this device's own work, even when
        // no sync ever succeeded before. Taken for somebody else's, it would clash with the 3
        // played next.
        Relaunch();
        Play(3);
        Assert.Equal((CloudSyncStatus.Synced, 3), (Sync(), InCloud));
    }

    [Fact]
    public void EveryTroubleIsNamedAndLeavesBothSidesAlone()
    {
        Play(1);
        Sync();
        Play(2);
        sync.Timeout = TimeSpan.FromMilliseconds(20);
        AssertTrouble(CloudSyncStatus.Unavailable, "no cloud provider", () => provider.IsSupported = false, () => provider.IsSupported = true);
        AssertTrouble(CloudSyncStatus.Unavailable, "not signed in",
            () => provider.IsAuthenticated = false, () => provider.IsAuthenticated = true);
        AssertTrouble(CloudSyncStatus.Unavailable, "signed in without a player id",
            () => provider.PlatformPlayerId = "", () => provider.PlatformPlayerId = Player);
        AssertTrouble(CloudSyncStatus.Unavailable, "offline", () => provider.Available = false, () => provider.Available = true);
        AssertTrouble(CloudSyncStatus.Unavailable, "Timeout", () => provider.Hang = true, () => provider.Hang = false);
        AssertTrouble(CloudSyncStatus.Error, "simulated write failure", () => provider.FailWrites = true, () => provider.FailWrites = false);
        AssertTrouble(CloudSyncStatus.AccountSwitchPending, "this save belongs to another account",
            () => provider.PlatformPlayerId = "p-2", () => provider.PlatformPlayerId = Player);
        Assert.Contains("cloud_sync_failed test read_Timeout", Reports);
        // Failed attempts must not mark the 2 as uploaded: with the troubles gone it goes up
        // without any further play.
        Assert.Equal((CloudSyncStatus.Synced, 2), (Sync(), InCloud));
    }

    [Fact]
    public void ANewerOrForeignSaveInTheCloudIsNeverTakenIn()
    {
        Play(1);
        Sync();
        byte[] agreed = cloud.Versions(Player)[0], newer = Elsewhere(agreed, cash: 7, envelope => envelope.schemaVersion = 2);
        cloud.Put(Player, newer);
        Play(2);
        // A higher schema version stops the sync altogether. The device's 2 is held back, and the
        // newer save stays in the cloud as it was.
        Assert.Equal((CloudSyncStatus.UpdateRequired, newer), (Sync(), cloud.Versions(Player)[0]));
        // The fingerprint names another player as owner. Such a save is neither offered nor taken
        // in, and the device's 2 goes over it.
        cloud.Put(Player, Elsewhere(agreed, cash: 8, envelope => envelope.ownerAccount = CloudSyncCoordinator.Fingerprint("test", "p-2")));
        Assert.Equal((CloudSyncStatus.Synced, 2, 2), (Sync(), Data.story.cash, InCloud));
    }

    [Fact]
    public void AnUnreadableCloudSaveIsKeptAsideOrLeftAlone()
    {
        Play(1);
        cloud.Put(Player, "ruined"u8.ToArray());
        Assert.Equal((CloudSyncStatus.ConflictPending, CloudConflictKind.CloudUnreadable), (Sync(), sync.PendingConflict.Kind));
        // NotNow is a valid answer to this kind of conflict. It pauses the coordinator, so the
        // next sync returns Paused and leaves the unreadable bytes where they are.
        Assert.Equal((CloudResolveOutcome.Resolved, CloudSyncStatus.Paused), (Choose(CloudChoice.NotNow), Sync()));
        Assert.Equal("ruined"u8.ToArray(), cloud.Versions(Player)[0]);

        // The pause ends with the coordinator that held it. The sync that follows raises the
        // conflict again, which Choose needs in order to have something to answer.
        Relaunch();
        Sync();
        Assert.Equal((CloudResolveOutcome.Resolved, 1), (Choose(CloudChoice.KeepThisDevice), InCloud));
        string kept = Assert.Single(Directory.GetFiles(Folder, "cloud_0.dat", SearchOption.AllDirectories));
        Assert.Equal("ruined", File.ReadAllText(kept));
    }

    [Fact]
    public void ADownloadWaitsForASafeMoment()
    {
        Play(1);
        Sync();
        cloud.Put(Player, Elsewhere(cloud.Versions(Player)[0], cash: 3));
        sync.IsSafeToApply = () => false;
        Assert.Equal((CloudSyncStatus.DownloadPending, 1), (Sync(), Data.story.cash));
        // A missing hook holds nothing back, so the download that was pending at 1 is now applied
        // as 3.
        sync.IsSafeToApply = null;
        Assert.Equal((CloudSyncStatus.Synced, 3), (Sync(), Data.story.cash));
    }

    [Fact]
    public void WhatIsEarnedWhileTheCloudSettlesIsNotReplacedUnasked()
    {
        Play(1);
        Sync();
        byte[] agreed = cloud.Versions(Player)[0];
        cloud.PutConflict(Player, agreed, Elsewhere(agreed, cash: 3));
        Live.CoalesceUntilEndOfFrame = true;
        // The device starts at 1 and the cloud's 3 descends from it, which alone would be a plain
        // download. Cash turns to 2 while the versions are being settled, so the sync must ask and
        // leave 2 here and 3 there.
        provider.BeforeResolve = () => SetCash(2);
        Assert.Equal((CloudSyncStatus.ConflictPending, 2, 3), (Sync(), Data.story.cash, InCloud));
    }

    [Fact]
    public void AnUploadThatKeepsMeetingChangesEndsAfterThreePasses()
    {
        Play(1);
        // Arms a conflict before each write, so no pass can succeed. After the third read the
        // coordinator gives up, still Syncing and with the reason in LastError.
        provider.BeforeWrite = () => provider.ConflictOnNextWrite = true;
        Assert.Equal((CloudSyncStatus.Syncing, "cloud changed during upload", 3), (Sync(), sync.LastError, provider.Reads));
    }

    [Theory]
    [InlineData(null, "\"\"")]
    [InlineData("a\"b\\c\n\té", "\"a\\\"b\\\\c\\u000a\\u0009é\"")]
    public void ProofsAreQuotedSoThatNoValueCanEndThem(string value, string quoted) => Assert.Equal(quoted, IdentityProofJson.Quote(value));

    /// <summary>
    /// Gold is set before SetCash, so that a commit made there contains both. Leaving gold at 1
    /// makes the save count, and zero for both makes it blank.
    /// </summary>
    static void Play(int cash, int gold = 1)
    {
        Data.club.gold = gold;
        SetCash(cash);
    }

    /// <summary>A save made by another device after this one.</summary>
    static byte[] Elsewhere(byte[] earlier, int cash, Action<PlayerSaveEnvelope> change = null, int gold = 1)
    {
        // Lineage, owner and schema are carried over by the clone, and change runs last so that it
        // can override them. The commit id is formed from cash alone, so saves that must differ
        // need different cash.
        PlayerSaveEnvelope before = SaveSerializer.PeekEnvelope(earlier), envelope = before.Clone();
        (envelope.commitId, envelope.parentCommitId, envelope.revision) = ($"elsewhere {cash}", before.commitId, before.revision + 1);
        change?.Invoke(envelope);
        return SaveSerializer.Encode(new PlayerSaveData { story = { cash = cash }, club = { gold = gold } }, envelope);
    }

    void Relaunch() => sync = new CloudSyncCoordinator(Live, provider);

    /// <summary>
    /// Blocks until the sync has ended, so both sides can be read at once. An exception from the
    /// provider's write comes back as a status with its text in LastError.
    /// </summary>
    CloudSyncStatus Sync() => sync.SyncAsync(CloudSyncTrigger.Manual).Result;

    CloudResolveOutcome Choose(CloudChoice choice, int option = 0) => sync.ResolveAsync(choice, option).Result;

    /// <summary>
    /// Leaves 2 on the device, 3 in the cloud and a pending conflict for Choose to answer.
    /// </summary>
    void Branch()
    {
        Play(1);
        Sync();
        cloud.Put(Player, Elsewhere(cloud.Versions(Player)[0], cash: 3));
        Play(2);
        Assert.Equal((CloudSyncStatus.ConflictPending, CloudConflictKind.Branch), (Sync(), sync.PendingConflict.Kind));
    }

    /// <summary>
    /// Needs a device at 2 and a cloud at 1, and proves that the trouble moved neither. The end
    /// action restores the provider for the next case, but is not reached if the first assertion
    /// fails.
    /// </summary>
    void AssertTrouble(CloudSyncStatus status, string error, Action begin, Action end)
    {
        begin();
        Assert.Equal((status, error), (Sync(), sync.LastError));
        end();
        Assert.Equal((2, 1), (Data.story.cash, InCloud));
    }
}
