using Vantor.App;
using Vantor.Race;
using static Vantor.Race.StageRecordPublish;

namespace Vantor.Tests;

public sealed class RecordTests : SceneTest
{
    const string Key = "Pass.Upper", Coupe = "Coupe";

    [Theory]
    [InlineData("Pass-Upper", true, RecordRule.YourBuild, "Pass.Upper__rev__yb")]
    [InlineData("pass-upper", false, RecordRule.EqualPerformance, "Pass.upper")]
    [InlineData("Pass-", false, RecordRule.YourBuild, "Pass.Pass-__yb")]
    [InlineData(null, true, RecordRule.YourBuild, "Pass__rev")]
    public void KeysHaveTheirStoredForm(string stageId, bool reversed, RecordRule rule, string key)
    {
        TrackStageDefinition stage = stageId == null ? null : new() { id = stageId };
        Assert.Equal(key, RecordKey.For(new TrackDefinition { Name = "Pass" }, stage, reversed, rule));
        Assert.Equal(("Pass", reversed, key), (RecordKey.BaseTrack(key), RecordKey.IsReversed(key), RecordKey.WithRule(key, rule)));
    }

    [Fact]
    public void EveryKeyOfATrackLeadsBackToItsCourse()
    {
        TrackDefinition track = SelectionState.SelectedTrack;
        string[] keys = [.. RecordKey.Variants(track)];
        Assert.Equal(2 * track.Stages.Count + 2, keys.Distinct().Count());
        foreach (string key in keys)
        {
            Assert.True(RecordKey.TryResolve(key, out _, out TrackStageDefinition stage));
            Assert.Equal(RecordKey.IsFullLoop(key), stage == null);
            Assert.EndsWith(stage?.Code ?? "FULL LOOP", RecordKey.CourseTitle(key));
        }
        Assert.Same(RecordKey.Current(), RecordKey.Current());
        RecordKey.SetFullLoop(true);
        Assert.Equal(track.Id + ".loop", RecordKey.Current());
        Assert.False(RecordKey.TryResolve("Moon.s1", out _, out _));
    }

    [Fact]
    public void BestsAreKeptApartAndOnlyImprove()
    {
        LocalRecords.SetBestTime(Key, Coupe, 61f);
        LocalRecords.SetBestTime(Key, null, float.NaN);
        Assert.Equal((61f, false, -1f), (LocalRecords.BestTime(Key, Coupe), LocalRecords.HasBestTime(Key), LocalRecords.FinishBest(Key)));
        Assert.Equal([true, false, true], new[] { 900, 900, 901 }.Select(score => DriftRecords.SaveIfBest(Key, Coupe, score)));
        ChaseRecords.SaveIfBest("scope", 200, 3);
        Assert.True(ChaseRecords.SaveIfBest("scope", 100, 5));
        Assert.Equal((200L, 5L), (ChaseRecords.BestScore("scope"), ChaseRecords.MostCaught("scope")));
    }

    [Fact]
    public void OnlyTheLatestBestMayBeUploadedAndABoardsResetTakesOnlyItsOwn()
    {
        int announced = 0;
        Action<string, string, byte> count = (_, _, _) => announced++;
        Published += count;
        foreach (float seconds in (float[])[62f, 61f, 61.0004f, 70f, float.NaN]) OfferTime(Key, Coupe, seconds);
        Published -= count;
        Assert.Equal((2, true, false), (announced, MayUpload(Key, Coupe, KindTime, 61000), MayUpload(Key, Coupe, KindTime, 62000)));

        LocalRecords.SetBestTime(Key, Coupe, 61f);
        LocalRecords.SetBestTime("Pass.Lower", Coupe, 50f);
        DriftRecords.SaveIfBest(Key, Coupe, 900);
        OfferDrift(Key, Coupe, 900);
        Assert.Equal(1, LocalRecords.RemoveStale(Key, time: true, drift: false, ClientBuild.Number + 1));
        Assert.Equal(1, PruneAfterReset(Key, time: true, drift: true));
        Assert.True(HasPublished(Key, Coupe, KindDrift) && LocalRecords.HasBestTime("Pass.Lower", Coupe));
    }

    [Fact]
    public void ASlotBringsBackSaveAndGhostsAndWritesNothingElse()
    {
        string folder = Directory.CreateDirectory(ExplorerTestSession.LocalDirectory).FullName;
        LocalRecords.SetBestTime(Key, Coupe, 61f);
        File.WriteAllText(Path.Combine(folder, "ghost_old.bin"), "lap");
        SaveStateData slot = SaveStateManager.Capture();
        slot.ghostFiles.AddRange(from name in (string[])["../ghost_x.bin", "replay.bin"] select new GhostFileEntry { fileName = name });
        Assert.True(SaveStateManager.ResetProgress(out _));
        File.WriteAllText(Path.Combine(folder, "ghost_new.bin"), "lap");

        Assert.False(SaveStateManager.TryApply(new SaveStateData { version = 2, generationBase64 = "not base 64" }, out _));
        Assert.False(LocalRecords.HasBestTime(Key, Coupe));
        Assert.True(SaveStateManager.TryApply(slot, out _));
        Assert.Equal(61f, LocalRecords.BestTime(Key, Coupe));
        Assert.Equal(["ghost_old.bin"], Directory.GetFiles(Scratch, "*.bin", SearchOption.AllDirectories).Select(Path.GetFileName));
    }
}
