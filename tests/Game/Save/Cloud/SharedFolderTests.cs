/*
 * Lets several computers play against their own copies of one folder and checks that no progress
 * vanishes without the player having turned it down. A Computer joins a SaveCoordinator to a
 * CloudSyncCoordinator over its copy, and Carry takes the place of the program that moves files
 * between copies. Progress is recorded as deeds, strings in permanentEntitlementIds, so a save
 * shows exactly which play it contains. Fixed scenarios cover single mishaps, and PlayAtRandom
 * mixes them from a seed and compares the computers at the end.
 */
namespace Vantor.Tests.Save;

/// <summary>Computers that each have a copy of one folder, with some program carrying the files between them.</summary>
public sealed class SharedFolderTests : SceneTest
{
    const string Player = "somebody", Slot = SavedGameProvider.SlotName;

    [Fact]
    public void NothingThatWasPlayedIsLostUnseen()
    {
        // The seed is in the folder's name and fixes the random choices, so a failing history can
        // be run again by itself.
        for (int seed = 0; seed < 10; seed++) PlayAtRandom(new Random(seed), Path.Combine(Scratch, $"history {seed}"));
    }

    [Fact]
    public void AFolderThatWasSetBackOrEmptiedTakesNothingFromAnyComputer()
    {
        var (ann, bob) = (new Computer(Scratch, "ann"), new Computer(Scratch, "bob"));
        ann.Play("first");
        ann.Sync();
        // This copy contains only "first" and serves below as the state to which the folder is set
        // back.
        string file = Assert.Single(ann.Files), old = Path.Combine(Scratch, "old");
        File.Copy(file, old);
        ann.Play("second");
        ann.Sync();
        Carry(ann, bob, Path.GetFileName(file));
        Assert.Equal(["first", "second"], bob.SyncAndRead());

        // Both copies now show Ann's file without "second". Bob has already taken that deed in,
        // and the older file must not take it from him.
        foreach (Computer computer in new[] { ann, bob })
            File.Copy(old, Path.Combine(computer.SlotFolder, Path.GetFileName(file)), overwrite: true);
        Assert.Equal(["first", "second"], bob.SyncAndRead());
        // The sync after this has to write the files anew, because the loop below carries them
        // from here to Ann, whose own copy is still set back.
        Directory.Delete(bob.SlotFolder, recursive: true);
        Assert.Equal(["first", "second"], bob.SyncAndRead());
        foreach (string path in bob.Files) Carry(bob, ann, Path.GetFileName(path));
        Assert.Equal(["first", "second"], ann.SyncAndRead());
    }

    [Fact]
    public void AFileThatIsHalfThereIsWaitedForAndABrokenOneIsAskedAbout()
    {
        var (ann, bob) = (new Computer(Scratch, "ann"), new Computer(Scratch, "bob"));
        ann.Play("far away");
        ann.Sync();
        string name = Path.GetFileName(Assert.Single(ann.Files)), there = Path.Combine(bob.SlotFolder, name);
        byte[] whole = File.ReadAllBytes(ann.Files[0]);
        Directory.CreateDirectory(bob.SlotFolder);
        File.WriteAllBytes(there, whole[..(whole.Length / 2)]);
        bob.Play("here");
        // Half a file with a fresh write time counts as still arriving. Bob gets Unavailable and
        // adds no file of his own, so the count stays at one.
        Assert.Equal((CloudSyncStatus.Unavailable, 1), (bob.Sync(), bob.Files.Length));

        // An hour later the same bytes are no longer waited for, and the player is asked about
        // them.
        File.SetLastWriteTimeUtc(there, DateTime.UtcNow.AddHours(-1));
        Assert.Equal(CloudSyncStatus.ConflictPending, bob.Sync());
        Assert.Equal(CloudConflictKind.CloudUnreadable, bob.Cloud.PendingConflict.Kind);
        Assert.Equal(CloudResolveOutcome.Resolved, bob.Choose(CloudChoice.KeepThisDevice));
        Assert.Equal(CloudSyncStatus.Synced, bob.Sync());
        Assert.Single(Directory.GetFiles(bob.Save.Directory, "cloud_0.dat", SearchOption.AllDirectories));

        // Once it arrives whole, it counts again.
        File.WriteAllBytes(there, whole);
        // Turning down the broken file does not settle the whole one. "far away" and "here" were
        // played apart, so the question is now about a branch.
        Assert.Equal(CloudSyncStatus.ConflictPending, bob.Sync());
        Assert.Equal(CloudConflictKind.Branch, bob.Cloud.PendingConflict.Kind);
    }

    [Fact]
    public void AFolderThatIsAwayOrFullLeavesTheGameAsItWasAndIsCaughtUpWith()
    {
        var ann = new Computer(Scratch, "ann");
        ann.Play("one");
        ann.Sync();
        ann.Play("two");
        Directory.Move(ann.Folder, ann.Folder + " away");
        Assert.Equal(CloudSyncStatus.Unavailable, ann.Sync());
        Directory.Move(ann.Folder + " away", ann.Folder);

        // A folder in the way of the new file stands for a disk that takes none.
        string obstacle = Directory.CreateDirectory($"{ann.Files[0]}.{System.Environment.ProcessId}.tmp").FullName;
        // The obstacle bears the temporary name, made of the target's path, the process id and
        // .tmp, so the new file cannot be written. The folder itself can still be read, hence
        // Error and not Unavailable.
        Assert.Equal((CloudSyncStatus.Error, "commit Error"), (ann.Sync(), ann.Cloud.LastError));
        Directory.Delete(obstacle);
        // No further play is needed: "two" goes up as soon as the way is clear. Stored reads it
        // from the file on disk, not from memory.
        Assert.Equal(CloudSyncStatus.Synced, ann.Sync());
        Assert.Equal(["one", "two"], ann.Stored);
    }

    [Fact]
    public void ACountThatNoClockReachesDoesNotKeepAComputersProgressFromTheOthers()
    {
        var (ann, bob) = (new Computer(Scratch, "ann"), new Computer(Scratch, "bob"));
        ann.Play("one");
        ann.Sync();
        FolderSave save = FolderSave.FromFile(File.ReadAllBytes(ann.OwnFile));
        string planted = Path.Combine(ann.SlotFolder, "planted.save");
        // The planted file claims the highest count a long can hold, so no later save of Ann's
        // could count beyond it. Were it believed, "two" would look older than what is already
        // there.
        File.WriteAllBytes(planted, (save with { Counters = new Dictionary<string, long> { ["ann"] = long.MaxValue } }).ToFile());
        // Makes the file old enough not to be taken for one that is still arriving.
        File.SetLastWriteTimeUtc(planted, DateTime.UtcNow.AddHours(-1));
        ann.Play("two");
        Assert.Equal(["one", "two"], ann.SyncAndRead());
        // Carries the planted file along with Ann's own, so Bob has to see past the false count
        // too.
        foreach (string path in ann.Files) Carry(ann, bob, Path.GetFileName(path));
        Assert.Equal(["one", "two"], bob.SyncAndRead());
    }

    static void Carry(Computer from, Computer to, string name)
    {
        Directory.CreateDirectory(to.SlotFolder);
        File.Copy(Path.Combine(from.SlotFolder, name), Path.Combine(to.SlotFolder, name), overwrite: true);
    }

    /// <summary>
    /// Three computers play, sync and choose while files come late and out of order, go missing and are set back. At last everything is
    /// carried everywhere.
    /// </summary>
    static void PlayAtRandom(Random random, string folder)
    {
        Computer[] computers = [.. new[] { "ann", "bob", "cid" }.Select(name => new Computer(folder, name))];
        // Every deed goes into played, and those the player was shown and turned down go into
        // dismissed. The difference between the two must survive to the end.
        HashSet<string> played = [], dismissed = [];
        int deeds = 0;

        void Sync(Computer computer)
        {
            if (computer.Sync() == CloudSyncStatus.ConflictPending) dismissed.UnionWith(computer.ChooseAtRandom(random));
        }

        for (int step = 0; step < 40; step++)
        {
            Computer computer = computers[random.Next(computers.Length)];
            // One step in twelve spoils a file. The rest divide evenly into playing, syncing and
            // carrying, 11/36 each, since a third of them play and half of what remains syncs. A
            // carry does nothing if it picks the same computer or there is no own file yet.
            if (random.Next(12) == 0) Spoil(computer, random);
            else if (random.Next(3) == 0) played.Add(computer.Play($"deed {deeds++}"));
            else if (random.Next(2) == 0) Sync(computer);
            else
            {
                Computer other = computers[random.Next(computers.Length)];
                if (other != computer && File.Exists(computer.OwnFile)) Carry(computer, other, Path.GetFileName(computer.OwnFile));
            }
        }
        // Nothing is spoilt or played any more. Several rounds are needed because one computer's
        // answer to a conflict changes its file, which the others must then take in or be asked
        // about.
        for (int round = 0; round < 8; round++)
        {
            foreach (Computer computer in computers)
            {
                Sync(computer);
                foreach (Computer other in computers.Where(other => other != computer && File.Exists(computer.OwnFile)))
                    Carry(computer, other, Path.GetFileName(computer.OwnFile));
            }
        }
        Assert.All(computers, computer => Assert.Equal((CloudSyncStatus.Synced, computers[0].Save.Head.commitId),
            (computer.Sync(), computer.Save.Head.commitId)));
        // Looking at one computer is enough here, since all of them have just been shown to stand
        // at the same commit.
        Assert.Empty(played.Except(computers[0].Deeds).Except(dismissed));
    }

    /// <summary>Deletes a file from a computer's copy of the folder, or puts back what it was when it was last spoilt.</summary>
    static void Spoil(Computer computer, Random random)
    {
        // The slot folder does not exist until something has been written or carried there, and
        // listing the files of a missing folder throws. The order of the two checks therefore
        // matters.
        if (!Directory.Exists(computer.SlotFolder) || computer.Files.Length == 0) return;
        string file = computer.Files[random.Next(computer.Files.Length)], older = file + ".older";
        // Read before the file is replaced or deleted, because these bytes become the older state
        // for next time. The name ends in .older, so Files does not list it.
        byte[] bytes = File.ReadAllBytes(file);
        if (File.Exists(older)) File.Copy(older, file, overwrite: true);
        else File.Delete(file);
        File.WriteAllBytes(older, bytes);
    }

    /// <summary>A computer with a save and its copy of the folder.</summary>
    sealed class Computer
    {
        readonly string name;

        public Computer(string root, string name)
        {
            this.name = name;
            Folder = Directory.CreateDirectory(Path.Combine(root, name, "shared")).FullName;
            Save = new SaveCoordinator(Path.Combine(root, name, "Save"), name);
            Save.Load();
            // The memory folder lies outside Folder, so deleting or setting back files in the
            // shared copy does not touch it.
            var folder = new SaveFolder(Folder, name, Path.Combine(root, name, "memory"));
            var provider = new GooglePlayCloudSaveProvider(new PlayGamesSnapshots(folder, Player));
            provider.SignIn(_ => { });
            Cloud = new CloudSyncCoordinator(Save, provider);
        }

        public SaveCoordinator Save { get; }
        public CloudSyncCoordinator Cloud { get; }
        public string Folder { get; }
        public string SlotFolder => Path.Combine(Folder, Slot);
        public string OwnFile => Path.Combine(SlotFolder, name + ".save");
        public string[] Files => Directory.GetFiles(SlotFolder, "*.save");
        /// <summary>
        /// This is the save's own list and not a copy. Play adds to it directly and must then call
        /// MarkChanged for the change to be saved.
        /// </summary>
        public List<string> Deeds => Save.Root.club.permanentEntitlementIds;
        public List<string> Stored => DeedsIn(FolderSave.FromFile(File.ReadAllBytes(OwnFile)).Bytes);

        public string Play(string deed)
        {
            Deeds.Add(deed);
            Save.MarkChanged(SaveReason.Debug);
            return deed;
        }

        public CloudSyncStatus Sync() => Cloud.SyncAsync(CloudSyncTrigger.Manual).Result;

        public CloudResolveOutcome Choose(CloudChoice choice, int option = 0) => Cloud.ResolveAsync(choice, option).Result;

        /// <summary>
        /// Fits only where no question is expected, since any status but Synced fails here.
        /// </summary>
        public List<string> SyncAndRead()
        {
            Assert.Equal(CloudSyncStatus.Synced, Sync());
            return Deeds;
        }

        /// <summary>Returns what the player was shown and turned down.</summary>
        public IEnumerable<string> ChooseAtRandom(Random random)
        {
            // Held on to before choosing, because the choice may clear or replace the pending
            // conflict.
            CloudConflict conflict = Cloud.PendingConflict;
            List<CloudCandidate> shown = [conflict.Local, .. conflict.CloudOptions];
            // Index 0 is the local save, so the cloud options are shifted by one: a choice of 2
            // means UseCloud with option 1.
            int choice = random.Next(shown.Count);
            CloudResolveOutcome outcome = choice == 0 ? Choose(CloudChoice.KeepThisDevice) : Choose(CloudChoice.UseCloud, choice - 1);
            shown.RemoveAt(choice);
            // With NoConflict nothing was decided, so nothing was turned down. Any other outcome
            // counts the remaining saves as seen.
            return outcome == CloudResolveOutcome.NoConflict ? [] : shown.SelectMany(save => save.Data.club.permanentEntitlementIds);
        }

        static List<string> DeedsIn(byte[] save) => SaveSerializer.Decode(save).Data.club.permanentEntitlementIds;
    }
}
