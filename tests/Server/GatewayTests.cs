/*
 * Checks what the gateway decides about a request before or apart from the game's own rules:
 * switches, rate and size limits, the server's key and the public pages.
 */
namespace Vantor.Tests;

public sealed class GatewayTests : ServerTest
{
    [Fact]
    public void SwitchesTakeHoldWithoutARestart()
    {
        Caller ann = SignUp("Ann");
        Server.Configure(settings => (settings.MinBuild, settings.Maintenance) = (2000, true));
        // Both switches are on, so this shows that an outdated build is told so before maintenance
        // is mentioned.
        Assert.Equal(426, ann.Ask("get_friends").Status);
        ann.Build = 2000;
        Assert.Equal("maintenance", ann.Ask("get_friends").Error);
        Assert.True(ann.Ask("get_client_config").As<ClientConfig>().maintenance);

        // Maintenance is not set here and yet calls pass again, so settings from the previous
        // Configure do not carry over.
        Server.Configure(settings => settings.FeaturesOff = ["records"]);
        Assert.Null(ann.Ask("get_friends").Error);
        // The var pattern matches any value; it only names the reply so that status and error can
        // be compared together.
        Assert.Equal((503, "feature_off"), ann.Drive(Stage, Coupe, 60_000) is var closed ? (closed.Status, closed.Error) : default);

        Server.Configure(settings => settings.MinBuild = 9000);
        // Deleting an account must work even for a build below the minimum.
        Assert.Null(ann.Send("POST /functions/v1/delete-account").Error);
    }

    [Fact]
    public void FloodsAndOversizedBodiesAreTurnedAway()
    {
        var nobody = new Caller(Server);
        Assert.Equal(50, Enumerable.Range(0, 60).Count(_ => nobody.Send("POST /auth/v1/signup").Status == 200));
        Assert.Equal(180, Enumerable.Range(0, 200).Count(_ => nobody.Send("GET /auth/v1/health").Status == 200));
        // A minute on the server's clock is enough for the same caller to be let in again.
        Server.Now += TimeSpan.FromMinutes(1);
        Assert.Null(nobody.Send("GET /auth/v1/health").Error);

        Caller ann = SignUp();
        Assert.All(Enumerable.Range(0, 1200), _ => Assert.Null(ann.Send("GET /auth/v1/health").Error));
        // One byte above the limit is the smallest body that must be refused.
        Assert.Equal("too_large", ann.Ask("get_friends", new byte[Gateway.LargestJson + 1]).Error);
        Assert.Equal("too_large", ann.Send($"POST /storage/v1/object/ghosts/{ann.Login}/a.bin", new byte[Gateway.LargestUpload + 1]).Error);
        Assert.Equal("not_found", ann.Ask("submit_time").Error);
    }

    [Fact]
    public void AnEmptiedKeyFileDoesNotOpenTheServer()
    {
        File.WriteAllText(Path.Combine(Server.Backend.Folder, "key.txt"), "\n");
        string key = ServerIdentity.Key(Server.Backend.Folder);
        Assert.Equal(64, key.Length);
        // Reading again gives the same key, so the replacement is not made anew on each call.
        Assert.Equal(key, ServerIdentity.Key(Server.Backend.Folder));
    }

    [Fact]
    public void PagesNeedNoKeyAndEscapeWhatTheyShow()
    {
        var visitor = new Caller(Server) { Key = "none" };
        // A # would begin the fragment in an address, so the link writes the handle with a hyphen
        // and the page turns it back.
        Assert.Contains("Ann#0042", visitor.Send("GET /friend?name=Ann-0042").Text);
        Assert.DoesNotContain("<script", visitor.Send("GET /lobby?code=%3Cscript%3E").Text);
        Assert.Equal(200, visitor.Send("GET /privacypolicy/").Status);
    }
}
