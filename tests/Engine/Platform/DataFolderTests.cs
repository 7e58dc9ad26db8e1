/*
 * Checks that a claim on a data folder holds until it is disposed, and that a refused claim throws
 * a UsageException with a readable message.
 */
namespace Vantor.Engine.Tests;

public sealed class DataFolderTests : SceneTest
{
    [Fact]
    public void ASecondGameIsTurnedAwayUntilTheFirstEnds()
    {
        using (DataFolder.Claim(Scratch))
            Assert.Equal("Vantor is already running.", Assert.Throws<UsageException>(() => DataFolder.Claim(Scratch)).Message);
        // Throws if disposing the first claim did not free the folder.
        DataFolder.Claim(Scratch).Dispose();
    }

    [Fact]
    public void AFolderThatCannotBeMadeIsRefusedInOneSentence()
    {
        string file = WriteContent("Plain.txt", "");
        // An empty name, a file, and a path below a file cannot become folders.
        foreach (string folder in (string[])["", file, Path.Combine(file, "below")])
            Assert.StartsWith("Vantor cannot keep its saves", Assert.Throws<UsageException>(() => DataFolder.Claim(folder)).Message);
    }
}
