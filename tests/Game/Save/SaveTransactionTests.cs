/*
 * Checks what a transaction leaves in memory, on disk and in its effects when it succeeds, is
 * refused, throws or meets a failing disk. Each test starts from a committed cash of 100 with the
 * reports cleared. Most use Spend, which takes 40 and registers an effect that counts itself, and
 * then compare Cash and effects. So 60 with one effect means the transaction went through, and 100
 * with none that it was undone.
 */
namespace Vantor.Tests.Save;

public sealed class SaveTransactionTests : SaveTest
{
    int effects;

    public SaveTransactionTests()
    {
        SetCash(100);
        Reports.Clear();
    }

    /// <summary>
    /// The second amount is read from the files through SaveRecovery, so a change that is still
    /// waiting to be written shows up as a difference between the two.
    /// </summary>
    static (int Memory, int Disk) Cash => (Data.story.cash, SaveRecovery.Inspect(Folder).Chosen.Data.story.cash);

    [Fact]
    public void AFrameWritesOnceUnderItsFirstReasonAndAPauseDoesNotWaitForIt()
    {
        SaveRuntime.Boot();
        SaveCoordinator.RequestCommit(SaveReason.Garage);
        SetCash(1);
        SetCash(2);
        Assert.Equal((2, 100), Cash);
        GameLoop.AdvanceFor(2.5f);
        // Three requests give one commit under Garage, the first reason, although SetCash asks
        // with Economy.
        Assert.StartsWith("save_local_commit Garage", Assert.Single(Reports));

        new Node("Meter").Add<Meter>();
        Application.SetPaused(true);
        // Meter sets 3 while it is being told of the pause, so the write on pausing has to come
        // after the components have been told.
        Assert.Equal((3, 3), Cash);
        // The 2.5 seconds of frames count as 2 whole seconds.
        Assert.Equal(2, Live.Head.totalPlaySeconds);
    }

    [Fact]
    public void WhatTheDiskDidNotTakeIsWrittenAgainByItself()
    {
        SaveRuntime.Boot();
        // The flag fails one write and is then cleared, so tests that need another failure set it
        // again.
        Live.SimulateWriteFailure = true;
        SetCash(7);
        GameLoop.Advance();
        Assert.Equal((7, 100), Cash);
        // Nothing is changed in this time, so the write can come only from the runtime's own
        // retry.
        GameLoop.AdvanceFor(11f);
        Assert.Equal((7, 7), Cash);
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void FramesGoOnWhileTheDiskIsBusyAndNoChangeIsLost()
    {
        SaveRuntime.Boot();
        using var disk = new ManualResetEventSlim();
        SaveCoordinator.WritesBehind = true;
        try
        {
            // Holds the write before its first step until the disk is released. The limit turns a
            // release that never comes into a failure rather than a hang.
            Live.FaultInjector = point => Assert.True(point != SaveFaultPoint.BeforeCandidateWrite || disk.Wait(TimeSpan.FromMinutes(1)));
            SetCash(91);
            GameLoop.Advance();
            SetCash(92);
            GameLoop.Advance();
            SaveCoordinator.Transact(SaveReason.Debug, Spend);
            SaveCoordinator.Transact(SaveReason.Debug, () => !SetCash(7));
            SaveCoordinator.Transact(SaveReason.Debug, () => SetCash(-1));
            // 92 less 40 is 52. The refused 7 and the invalid -1 both fall back to it, and the
            // effect has run although the disk still holds 100.
            Assert.Equal(((52, 100), 1), (Cash, effects));

            disk.Set();
            // A durable transaction returns only once its state is written, so the disk must be
            // released before this call.
            Assert.True(SaveCoordinator.TransactDurable(SaveReason.Debug, () => SetCash(2)));
            Assert.Equal((2, 2), Cash);

            Live.SimulateWriteFailure = true;
            SetCash(3);
            GameLoop.Advance();
            Application.SetPaused(true);
            Assert.Equal((3, 3), Cash);
            Assert.Equal(2, TakeErrors().Count);
        }
        finally
        {
            // The switch is static and would change how later tests write.
            SaveCoordinator.WritesBehind = false;
        }
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("thrown")]
    [InlineData("inner scope")]
    public void AnUnfinishedTransactionLeavesNoTrace(string ending)
    {
        bool completed = false;
        Record.Exception(() => completed = SaveCoordinator.Transact(SaveReason.Debug, () =>
        {
            Spend();
            // The body still returns true in this case. An inner scope disposed without being
            // completed is enough to undo the outer transaction.
            if (ending == "inner scope") SaveCoordinator.BeginMutation(SaveReason.Garage).Dispose();
            return ending == "thrown" ? throw new InvalidOperationException() : ending != "refused";
        }));
        Assert.Equal(((100, 100), 0, false, false), (Cash, effects, Live.IsDirty, completed));
        Assert.Empty(Reports);
    }

    [Fact]
    public void ARollbackSparesWhatWasChangedBeforeIt()
    {
        // Keeps 70 in memory as a change not yet written. The refused transaction goes down to 30
        // and must return to 70, not to the 100 on disk.
        Live.CoalesceUntilEndOfFrame = true;
        SetCash(70);
        SaveCoordinator.Transact(SaveReason.Debug, () => !Spend());
        Assert.Equal((70, 70), Cash);
    }

    [Fact]
    public void OnAFullDiskADurableTransactionIsUndoneAndAPlainOneWaitsInMemory()
    {
        Live.SimulateWriteFailure = true;
        Assert.False(SaveCoordinator.TransactDurable(SaveReason.Debug, Spend));
        Assert.Equal(((100, 100), 0), (Cash, effects));

        Live.SimulateWriteFailure = true;
        // Unlike the durable call, a plain one succeeds without the disk. Its effect runs at once,
        // and Flush writes the 60 later.
        Assert.True(SaveCoordinator.Transact(SaveReason.Debug, Spend));
        Assert.Equal(((60, 100), 1), (Cash, effects));
        Assert.True(Live.Flush(SaveReason.Unspecified));
        Assert.Equal((60, 60), Cash);
        Assert.Equal(2, TakeErrors().Count);
    }

    [Fact]
    public void ThePlayerIsToldOnceThatSavingKeepsFailing()
    {
        List<int> toldAfter = [];
        void Tell() => toldAfter.Add(Live.FailedCommitCount);
        SaveCoordinator.SavingFailing += Tell;
        for (int attempt = 0; attempt < 5; attempt++)
        {
            Live.SimulateWriteFailure = true;
            SetCash(attempt);
        }
        SaveCoordinator.SavingFailing -= Tell;
        // Told at the third failure in a row, and not again at the fourth and fifth.
        Assert.Equal([3], toldAfter);
        TakeErrors();
    }

    [Fact]
    public void AnInvalidStateIsNeverWrittenAndItsEffectsNeverRun()
    {
        // Spend returns true, so -1 is what ends up in the tree. The valid 60 before it is undone
        // as well.
        SaveCoordinator.Transact(SaveReason.Economy, () => Spend() && SetCash(-1));
        Assert.Equal(((100, 100), 0), (Cash, effects));
        Assert.Equal(["save_local_commit_failed Economy invalid_state"], Reports);
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void ATransactionSavesAChangeThatItsBodyForgotToMark()
    {
        // The body assigns the field without requesting a commit, so the transaction itself must
        // see that the save has to be written.
        Assert.True(SaveCoordinator.TransactDurable(SaveReason.Debug, () => (Data.story.cash = 5) > 0));
        Assert.Equal((5, 5), Cash);
    }

    [Fact]
    public void AnEffectMayStartATransactionOfItsOwnAndStillRunsOnce()
    {
        SaveCoordinator.Transact(SaveReason.Debug, () =>
            SaveCoordinator.AfterCommit(() => SaveCoordinator.Transact(SaveReason.Debug, Spend)));
        Assert.Equal(((60, 60), 1), (Cash, effects));
    }

    [Fact]
    public void AListenersChangeIsWrittenAtOnceAndItsFaultSpoilsNothing()
    {
        static void Listen(SaveCommitInfo commit)
        {
            // The condition lets the listener change the cash once. Its own commit calls it again
            // at 61, which gives two reports and two errors in all.
            if (Data.story.cash == 60) SetCash(61);
            throw new InvalidOperationException();
        }
        SaveCoordinator.Committed += Listen;
        bool saved = SaveCoordinator.TransactDurable(SaveReason.Debug, Spend);
        SaveCoordinator.Committed -= Listen;
        Assert.Equal((true, (61, 61), 2), (saved, Cash, Reports.Count));
        Assert.Equal(2, TakeErrors().Count);
    }

    [Theory]
    [InlineData(61, 61)]    // the disk is full by then
    [InlineData(-1, 60)]    // no such state is ever kept
    public void ASavedTransactionStaysSavedWhenAListenersChangeIsNot(int change, int kept)
    {
        void Listen(SaveCommitInfo commit)
        {
            Live.SimulateWriteFailure = true;
            SetCash(change);
        }
        SaveCoordinator.Committed += Listen;
        bool saved = SaveCoordinator.TransactDurable(SaveReason.Debug, Spend);
        SaveCoordinator.Committed -= Listen;
        // The invalid -1 never reaches the disk, so in that case the simulated failure is still
        // pending and has to be cleared here.
        Live.SimulateWriteFailure = false;
        Assert.Equal((true, (kept, 60), 1), (saved, Cash, effects));
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void AFaultInTelemetryDoesNotUndoASavedTransaction()
    {
        static void Fail(string name, SaveTelemetry.Field[] fields) => throw new InvalidOperationException();
        SaveTelemetry.Emitted += Fail;
        var thrown = Record.Exception(() => Assert.True(SaveCoordinator.TransactDurable(SaveReason.Debug, Spend)));
        SaveTelemetry.Emitted -= Fail;
        Assert.Equal((null, (60, 60), 1), (thrown, Cash, effects));
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void TheSaveCannotBeReplacedUnderAnOpenTransaction()
    {
        using (SaveCoordinator.BeginMutation(SaveReason.Debug))
        {
            // Both calls must refuse, and the message checked next is that of the second.
            Assert.False(Live.ResetToFresh(out string error) || Live.TryAdoptGeneration(Generation(cash: 1), SaveReason.Debug, out error));
            Assert.Equal("a transaction is open", error);
        }
        Assert.Equal((100, 100), Cash);
    }

    bool Spend()
    {
        // The effect is tied to the transaction, so it is dropped when that is undone. Spend
        // returns true, so it can serve as a transaction body by itself.
        SaveCoordinator.AfterCommit(() => effects++);
        return SetCash(Data.story.cash - 40);
    }

    /// <summary>Saves what it has counted when the game is paused.</summary>
    sealed class Meter : Component
    {
        protected override void OnPause(bool paused) => SetCash(3);
    }
}
