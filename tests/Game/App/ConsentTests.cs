using System.Text.Json;
using Vantor.App;
using Vantor.Race;

namespace Vantor.Tests.App;

public sealed class ConsentTests : SceneTest
{
    static string Journal => Path.Combine(Folders.Persistent, "Analytics", "events.jsonl");

    static List<JsonElement> Noted(string name)
    {
        Application.SetPaused(true);
        Application.SetPaused(false);
        return [.. File.ReadLines(Journal).Select(line => JsonDocument.Parse(line).RootElement)
            .Where(line => line.GetProperty("name").GetString() == name).Select(line => line.GetProperty("values"))];
    }

    [Theory]
    [InlineData("Europe/Kyiv", null, "UA", false)]
    [InlineData("europe/zurich", "US", "CH", true)]
    [InlineData("America/Chicago", "de", "US", true)]
    [InlineData("UTC", "419", "", true)]
    [InlineData("W. Europe Standard Time", "IT", "IT", true)]
    [InlineData("W. Europe Standard Time", "", "DE", true)]
    public void TheMachineTellsWhereConsentComesFirst(string zone, string region, string country, bool optIn)
    {
        CountryRegions.Machine = (zone, region);
        Assert.Equal((country, optIn), (CountryRegions.DetectCountry(), AnalyticsConsentRegion.OptInRequired));
    }

    [Theory]
    [InlineData(" jp", "Tokyo Prefecture", "13")]
    [InlineData("FR", "Ile de France", "IDF")]
    [InlineData("BR", "Estado do Rio de Janeiro", "RJ")]
    [InlineData("BR", "東京", null)]
    public void RegionsAreFoundByLooseNames(string country, string name, string code)
    {
        RegionDatabase.TryMatchRegion(country, name, out RegionDatabase.Region region);
        Assert.Equal(code, region.Code);
    }

    [Theory]
    [InlineData("ALLOW", true)]
    [InlineData("NO THANKS", false)]
    public void NothingIsNotedUntilThePlayerAllowsIt(string answer, bool noted)
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        int continued = 0;
        FirstReturnPermissionSequence.AskAnalyticsThen(() => continued++);
        player.WaitForText(answer).CheckScreen().Back().Tap(answer);
        FirstReturnPermissionSequence.AskAnalyticsThen(() => continued++);
        Log.Exception(new InvalidOperationException("""refused {"access_token":"secret-secret-secret"}"""));
        Application.SetPaused(true);

        string crashes = Path.Combine(Folders.Persistent, "Crashes");
        Assert.Single(TakeErrors());
        Assert.Equal((2, noted, noted), (continued, File.Exists(Journal), Directory.Exists(crashes)));
        if (noted) Assert.DoesNotContain("secret-secret", File.ReadAllText(Directory.GetFiles(crashes).Single()));
    }

    [Fact]
    public void WhileAllowShinesTheFirstPressOfAPadShowsThatItMeansNo()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        int continued = 0;
        FirstReturnPermissionSequence.AskAnalyticsThen(() => continued++);
        player.WaitForText("ALLOW").Settle().Press(PadButton.South).Wait(0.5f);
        Assert.Equal((0, "NO THANKS"), (continued, KeyCursor.Target?.FindInChildren<Text>()?.Value));
        player.Press(PadButton.South).Settle();
        Assert.Equal(1, continued);
    }

    [Fact]
    public void EventsAreTidiedAndRefusingDeletesThem()
    {
        CountryRegions.Machine = ("Asia/Tokyo", null);
        VantorAnalytics.StartBeforeFirstScene();
        VantorAnalytics.Track("3DView", [(" ", 1), ("Lap Time", float.NaN), .. Enumerable.Range(0, 30).Select(i => ($"n{i}", (object)true))]);

        JsonElement values = Noted("event_3_dview").Single();
        Assert.Equal((25, "NaN"), (values.EnumerateObject().Count(), values.GetProperty("lap_time").GetString()));
        VantorAnalytics.SetCollectionConsent(false);
        Assert.False(File.Exists(Journal));
    }

    [Fact]
    public void ARetryLeavesTheRunAndCountsAsASecondAttempt()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        VantorAnalytics.SetCollectionConsent(true);
        GameManager.Instance.SpawnAndBeginRace();
        player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the start").Wait(1f);
        GameManager.Instance.SpawnAndBeginRace();
        player.Wait(2f).WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the second start");

        Assert.InRange(Assert.Single(Noted("level_quit")).GetProperty("progress_percent").GetInt32(), 0, 5);
        Assert.Equal([(1, 0), (2, 1)],
            Noted("level_start").Select(run => (run.GetProperty("session_attempt").GetInt32(), run.GetProperty("is_retry").GetInt32())));
    }
}
