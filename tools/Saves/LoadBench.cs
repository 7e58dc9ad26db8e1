/*
 * Times the loading of the content catalogues, then the committing and opening of a save. Run goes
 * from cold to warm: the first catalogue load and the first upgrade plan are timed once each, and
 * only then are repeats taken, which drop the caches and load again. The save figures all work on
 * the coordinator's current save after a prepared one has been applied, so the order of the
 * reports matters.
 */
using Vantor.Story;

namespace Vantor.Tools;

/// <summary>How long the catalogue takes to be ready, and the save of a full career to be written and read.</summary>
public sealed class LoadBench : IBench
{
    public string Name => "load";

    public void Run(Arguments arguments)
    {
        // The first figures count only in a process of their own: they include compiling the code that they run.
        Bench.Report("load.catalogue-first", Bench.Milliseconds(LoadCatalogue), "ms");
        // The line above has already loaded the cars, so this figure holds the making of a plan
        // and not the reading of Cars.
        Bench.Report("load.upgrade-plans-first", Bench.Milliseconds(() => CarUpgradePlan.For(ContentRegistry.Cars[0])), "ms");
        Bench.Report("load.catalogue-again", Bench.Measure(20, ReloadCatalogue).Median, "ms");
        Bench.Report("load.rival", Bench.Measure(200, () => RivalGenerator.CreateFromSeed(1, 0.7f)).Median, "ms");

        var save = SaveCoordinator.Current;
        PreparedSaves.Apply(PreparedSaves.Late);
        Bench.Report("save.late-json", save.Head.uncompressedPayloadBytes / 1024.0, "kB");
        Bench.Report("save.late-file", save.LastCommitBytes / 1024.0, "kB");
        // Has to be read before the loop below, since each further commit is a newer "last" one.
        Bench.Report("save.commit-first", save.LastCommitMilliseconds, "ms");
        var commits = Bench.Measure(100, () => save.Commit(SaveReason.Debug));
        Bench.Report("save.commit", commits.Median, "ms");
        Bench.Report("save.commit-p95", commits.Percentile(95), "ms");
        Bench.Report("save.commit-processor", ProcessorMilliseconds(() => save.Commit(SaveReason.Debug)), "ms");
        Bench.Report("save.commit-garbage", commits.BytesEach / 1024, "kB");
        Bench.Report("save.transaction", Bench.Measure(100, Spend).Median, "ms");
        Bench.Report("save.transaction-processor", ProcessorMilliseconds(Spend), "ms");
        Bench.Report("save.open", Bench.Measure(20, () => SaveCoordinator.OpenActive(save.Directory, "bench")).Median, "ms");
    }

    /// <summary>The mean without the wait for the disk or for a free core, and with the collector's share.</summary>
    static double ProcessorMilliseconds(Action work)
    {
        // One commit is too short for the processor clock, so the total of 100 runs is divided:
        // 250 ms in all would be reported as 2.5 ms. The clock counts the whole process, so work
        // on other threads is included.
        const int Times = 100;
        var before = System.Environment.CpuUsage.TotalTime;
        for (int time = 0; time < Times; time++) work();
        return (System.Environment.CpuUsage.TotalTime - before).TotalMilliseconds / Times;
    }

    /// <summary>
    /// Takes one from the cash so that each transaction has a change to write.
    /// </summary>
    static void Spend() => SaveCoordinator.Transact(SaveReason.Economy, () =>
    {
        SaveCoordinator.Data.story.cash--;
        SaveCoordinator.RequestCommit(SaveReason.Economy);
    });

    static void ReloadCatalogue()
    {
        // The order counts: everything is dropped first and read last. If the upgrade cache were
        // left, its catalogue could be answered without any loading.
        Assets.Unmount(Folders.Persistent);
        ContentRegistry.Reload();
        VehicleUpgradeCatalog.ClearCache();
        LoadCatalogue();
    }

    static void LoadCatalogue()
    {
        // Reading a property is what loads its catalogue, so a new catalogue is timed only once it
        // stands in this list.
        object[] catalogues =
        [
            ContentRegistry.Cars, ContentRegistry.Tracks, ContentRegistry.Wheels, ContentRegistry.Exhausts, ContentRegistry.Spoilers,
            ContentRegistry.SteeringWheels, ContentRegistry.Hangers, ContentRegistry.Stickers, ContentRegistry.CrewStickers,
            ContentRegistry.BotDrivers, ContentRegistry.UnknownDrivers, ContentRegistry.Characters, ContentRegistry.Teams,
            ContentRegistry.Dialogues, ContentRegistry.Cutscenes, ContentRegistry.StoryChapters, ContentRegistry.StoryMissions,
            ContentRegistry.CareerEvents, ContentRegistry.CareerChallenges, ContentRegistry.StarterCarLineup, VehicleUpgradeCatalog.All,
        ];
        GC.KeepAlive(catalogues);
    }
}
