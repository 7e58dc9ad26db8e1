/*
 * Checks the way of an invite from text to work for the game. InviteLinks reads a kind, a handle
 * and a lobby code out of a link or a whole message, and Receive hands what it finds to
 * InviteInbox. Whether a link counts as foreign depends on ServerScope.Current, which is shared
 * state, so the tests set it before they read links of that server.
 */
using Vantor.Online;
using Vantor.UI.Online;

namespace Vantor.Tests.Online;

public sealed class InviteTests : SceneTest
{
    [Theory]
    [InlineData("vantor://friend?name=Ann-0042", "friend Ann#0042 ")]
    [InlineData(" HTTPS://WWW.RACE.EXAMPLE:7440//Friend.html?x&NAME=Bob%231&name=+Ann_9-7", "friend Ann_9#7 ")]
    [InlineData("/lobby/?code=ab12cd", "lobby  AB12CD")]
    [InlineData("http://race.example:7440/lobby?code=ABCD&host=Ann-1", "lobby Ann#1 ABCD")]
    [InlineData("https://race.example.evil:7440/friend?name=Ann-1", null)]
    [InlineData("other://friend?name=Ann-1", null)]
    [InlineData("friend?name=Ann-1&x=%zz", null)]
    [InlineData("friend?name=a-b-12", null)]
    [InlineData("friend?name=Ann-12345", null)]
    [InlineData("lobby?code=abc", null)]
    [InlineData("lobby?code=ab-cd", null)]
    public void LinksAreReadStrictly(string url, string read)
    {
        ServerScope.Current = "https://race.example:7440";
        // A refused link gives null, a friend link an empty code and so a trailing space. In the
        // second case the later of two names wins, its plus sign is trimmed as a space, and the
        // last hyphen becomes the # of the tag.
        Assert.Equal(
            read, InviteLinks.TryParse(url, out string kind, out string handle, out string code) ? $"{kind} {handle} {code}" : null);
    }

    [Theory]
    [InlineData("Add me on Vantor: Ann#42 https://race.example:7440/friend?name=Ann-42", "Ann#42", null)]
    [InlineData("Race me in Vantor:\nhttps://race.example:7440/lobby?code=ABC234&host=Ann-42", "Ann#42", "ABC234")]
    [InlineData("'https://race.example:7440/friend?name=Ann-42'", "Ann#42", null)]
    [InlineData("I'm Ann#42, add me! <https://race.example:7440/friend?name=Ann-42>", "Ann#42", null)]
    [InlineData("Race me: https://race.example:7440/lobby?code=ABC234&host=Ann-42\u200e.", "Ann#42", "ABC234")]
    [InlineData("See you at 8", null, null)]
    public void AWholeMessageCanBePasted(string message, string handle, string code)
    {
        ServerScope.Current = "https://race.example:7440";
        Assert.Equal((handle, code), (InviteLinks.HandleIn(message), InviteLinks.LobbyCodeIn(message)));
        // A lobby invite names its host, so the handle alone tells whether there is work.
        InviteLinks.Receive(message);
        Assert.Equal(handle != null, InviteInbox.HasWork);
    }

    [Fact]
    public void WhoeverIsOnAnotherServerHearsWhyAnInviteFails()
    {
        InviteLinks.Receive("Add me on Vantor: Ann#42 https://race.example:7440/friend?name=Ann-42 or see https://race.example/news");
        // The order matters: TakeForeign uses up the notice, after which the inbox must be empty.
        Assert.True(InviteInbox.HasWork && InviteInbox.TakeForeign() && !InviteInbox.HasWork);
        Assert.Contains("alone on this server", FriendsScreenView.OutcomeMessage(FriendActionOutcome.NotFound, "Ann#42"));
        ServerScope.Current = "https://race.example:7440";
        Assert.Equal("No driver with that tag.", FriendsScreenView.OutcomeMessage(FriendActionOutcome.NotFound, "Ann#42"));
    }

    [Fact]
    public void TheLastFiveFriendLinksSurviveARestartButNoLobby()
    {
        // Bob#2 and BOB#2 count as one, which leaves six friends. The oldest, Ann#1, falls out,
        // and once Bob is removed Cat#3 is next.
        foreach (string handle in new[] { "Ann#1", "Bob#2", "BOB#2", "Cat#3", "Dan#4", "Eve#5", "Fay#6" })
            InviteLinks.Receive(InviteLinks.FriendLink(handle));
        InviteLinks.Receive(InviteLinks.LobbyLink("ABC234", "Ann#1"));
        GameLoop.Advance(301);
        // After 301 seconds the lobby invite is still handed out, but marked as late.
        Assert.True(InviteInbox.TryGetLobby(out _, out string host, out bool late) && host == "Ann#1" && late);

        GameLoop.Reset();
        Assert.False(InviteInbox.TryGetLobby(out _, out _, out _));
        InviteInbox.RemoveFriend("bob#2");
        Assert.Equal("Cat#3", InviteInbox.NextFriendAdd);
    }

    [Fact]
    public void TheReferrerIsReadOnce()
    {
        // The link is itself escaped inside the referrer, so %3F and %3D must be decoded before it
        // is passed on. The second call adds nothing.
        File.WriteAllText(Path.Combine(Scratch, "referrer.txt"), "source=lobby%3F&link=friend%3Fname%3DAnn-0042");
        List<string> links = [];
        InstallReferrer.ReadOnce(links.Add, Scratch);
        InstallReferrer.ReadOnce(links.Add, Scratch);
        Assert.Equal(["friend?name=Ann-0042"], links);
    }
}
