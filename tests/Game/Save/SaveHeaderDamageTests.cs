/*
 * Damages what surrounds the payload, namely the header, the record of the last account and the
 * claim on a folder, and checks that the player still gets the right save. The constructor claims
 * the root folder for Alice and commits twice, which leaves cash 1 in the previous file and 2 in
 * the main one. Bob's save lies in a folder of its own, so the account theories cover both places.
 */
namespace Vantor.Tests.Save;

/// <summary>The envelope is the one part of a save file that no hash covers.</summary>
public sealed class SaveHeaderDamageTests : SaveTest
{
    const string Alice = "aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa", Bob = "0123456789abcdef0123456789abcdef";

    public SaveHeaderDamageTests()
    {
        Live.TryClaim(Alice, out _);
        SetCash(1);
        SetCash(2);
    }

    [Fact]
    public void NoFlippedBitLocksThePlayerOutOrSendsThemToAnEmptyFolder()
    {
        byte[] sound = File.ReadAllBytes(Live.MainPath);
        SaveSerializer.TryReadHeader(sound, out _, out int payloadOffset, out _);
        for (int bit = 0; bit < payloadOffset * 8; bit++)
        {
            byte[] damaged = [.. sound];
            damaged[bit / 8] ^= (byte)(1 << (bit % 8));
            // OpenWrite does not shorten the file, which is fine here because the damaged copy has
            // the same length.
            using (var file = File.OpenWrite(Live.MainPath)) file.Write(damaged);

            var plan = SaveRecovery.Inspect(SaveAccounts.DirectoryFor(Folder, Alice));
            // A result of 2 means the main file was still accepted, and 1 that the previous one
            // stood in. If nothing was chosen, the pattern fails on null and the message names the
            // bit.
            Assert.True(plan.Chosen?.Data.story.cash is 1 or 2, $"bit {bit}: {plan.Status}");
        }
    }

    [Theory]
    [InlineData(Alice)]
    [InlineData(Bob)]
    public void AGarbledOwnerIsPutRightAndTheSaveStaysTheirs(string account)
    {
        Assert.True(SaveCoordinator.SwitchAccount(account, out _));
        SetCash(7);
        // The new last character is again a hex digit, so the wrong owner still has the form of an
        // account.
        Rewrite(Live.MainPath, envelope => envelope.ownerAccount = account[..^1] + 'b');

        Assert.True(SaveCoordinator.SwitchAccount(account, out _));
        Assert.Equal((account, 7), (SaveAccounts.OwnerOf(Live.Directory), Data.story.cash));
        Assert.Contains("save_load_repaired LoadedMain", Reports);
    }

    [Theory]
    [InlineData(Alice)]
    [InlineData(Bob)]
    public void NoFlippedBitInTheRecordOfWhoPlayedLastOpensAnotherGame(string account)
    {
        Assert.True(SaveCoordinator.SwitchAccount(account, out _));
        SetCash(7);
        for (int bit = 0; bit < account.Length * 8; bit++)
        {
            byte[] damaged = System.Text.Encoding.ASCII.GetBytes(account);
            damaged[bit / 8] ^= (byte)(1 << (bit % 8));
            File.WriteAllBytes(Path.Combine(Folder, SaveAccounts.ActiveFileName), damaged);
            // While Bob is active the root folder holds Alice's 2, so falling back to it would
            // show.
            Assert.Equal(7, Restart().Root.story.cash);
        }
    }

    [Fact]
    public void AGarbledClaimDoesNotOverruleASoundHeader()
    {
        SaveAccounts.WriteClaimedBy(Folder, Alice[..^1] + 'c');
        Assert.Equal((Alice, 2), (Restart().Owner, Restart().Root.story.cash));
    }

    [Theory]
    [InlineData("older build", "older build", SaveLoadStatus.RecoveredPrevious)]
    [InlineData("newer build", "older build", SaveLoadStatus.UnsupportedNewer)]
    [InlineData("", "", SaveLoadStatus.UnsupportedNewer)]
    public void AHigherVersionIsDamageOnlyWhenItsBuildIsKnownToWriteOurs(string mainBuild, string previousBuild, SaveLoadStatus status)
    {
        // If both files name the same build, the previous one shows which version that build
        // writes, so the 3 is taken for damage. If the builds differ, the file may really be
        // newer.
        Rewrite(Live.MainPath, envelope => (envelope.buildId, envelope.schemaVersion) = (mainBuild, 3));
        Rewrite(Live.PreviousPath, envelope => envelope.buildId = previousBuild);
        Assert.Equal(status, SaveRecovery.Inspect(Folder).Status);
    }

    static void Rewrite(string path, Action<PlayerSaveEnvelope> change)
    {
        var stored = SaveSerializer.Decode(File.ReadAllBytes(path));
        change(stored.Envelope);
        // The payload text passes through unchanged, and only the envelope differs.
        File.WriteAllBytes(path, SaveSerializer.EncodePayload(stored.PayloadJson, stored.Envelope));
    }
}
