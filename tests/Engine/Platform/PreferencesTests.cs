/*
 * Checks that preferences survive a restart, a damaged file and a file held by another program.
 * Unload drops the values in memory, so the next read has to go to the file.
 */
namespace Vantor.Engine.Tests;

public sealed class PreferencesTests : SceneTest
{
    [Fact]
    public void ValuesKeepTheirKindAcrossAStart()
    {
        Preferences.SetInt("laps", 3);
        Preferences.SetFloat("best", float.PositiveInfinity);
        // The text looks like a stored whole number and must still come back as text.
        Preferences.SetString("name", "int:7 \"ü\"");
        Preferences.Save();
        Preferences.Unload();
        Assert.Equal((3, float.PositiveInfinity, "int:7 \"ü\""),
            (Preferences.GetInt("laps"), Preferences.GetFloat("best"), Preferences.GetString("name")));
        // The value was stored as a float, so asking for an int gives the fallback.
        Assert.Equal(-1, Preferences.GetInt("best", -1));
    }

    [Theory]
    [InlineData(""), InlineData("{\"laps\": \"int:3"), InlineData("[1]"), InlineData("{\"laps\": \"int:x\"}")]
    public void ADamagedFileIsSetAsideAndTheGameGoesOn(string damaged)
    {
        File.WriteAllText(Path.Combine(Folders.Persistent, "preferences_v1.json"), damaged);
        Assert.Equal(9, Preferences.GetInt("laps", 9));
        Preferences.SetInt("laps", 1);
        Preferences.Save();
        // The damaged text is kept under another name, so saving new values does not destroy it.
        Assert.Equal(damaged, File.ReadAllText(Assert.Single(Directory.GetFiles(Folders.Persistent, "*.damaged-*"))));
        Assert.Single(Warnings);
    }

    [Fact]
    public void AFileThatAnotherProgramHoldsIsWaitedForAndNeverReplaced()
    {
        Preferences.SetInt("laps", 3);
        Preferences.Save();
        Preferences.Unload();
        var held = new FileStream(Path.Combine(Folders.Persistent, "preferences_v1.json"), FileMode.Open, FileAccess.Read, FileShare.None);
        // While the file stays locked the read fails, instead of giving a default that a later
        // save would write over the real values.
        Assert.Throws<UsageException>(() => Preferences.GetInt("laps"));
        new Thread(() =>
        {
            Thread.Sleep(200);
            held.Dispose();
        }).Start();
        // The lock goes after 200 ms, so this read has to keep trying for at least that long.
        Assert.Equal(3, Preferences.GetInt("laps"));
    }
}
