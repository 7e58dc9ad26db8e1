/*
 * Covers friendships, blocks, news and lobbies as seen by several players on one server. Actions
 * and the lists that follow from them alternate, so each assert depends on the state the earlier
 * calls left behind. Said reduces an answer to one code, and Lists fetches the snapshot that holds
 * friends, requests, blocks, respects and news.
 */
namespace Vantor.Tests;

public sealed class FriendTests : ServerTest
{
    [Fact]
    public void OnlyTheReceiverMakesAFriendshipAndABlockEndsAll()
    {
        Caller ann = SignUp("Ann"), bob = SignUp("Bob");
        // The handle is sent in capitals to show that the lookup ignores case.
        string Request(Caller from, Caller to) => Said(from.Ask("send_friend_request", new { p_handle = to.Handle.ToUpperInvariant() }));
        string Accept(Caller who, Caller whom) => Said(who.Ask("answer_friend_request", new { p_profile_id = whom.Id, p_accept = true }));
        bob.Ask("publish_showcase", new { p_car_id = Coupe, p_snapshot = "{}", p_picked = true, p_level = 7 });

        // The calls run from left to right and build on each other: the second request finds the
        // first one, and Ann cannot accept what she sent herself.
        Assert.Equal(["name_required", "self", "requested", "already_requested", "not_found"],
            new[] { Request(SignUp(), bob), Request(ann, ann), Request(ann, bob), Request(ann, bob), Accept(ann, bob) });
        // Bob has published a snapshot, but it stays empty for Ann until he accepts.
        Assert.True(Lists(ann) is { friends: [], outgoing: [{ snapshot: "" }] });
        Assert.Equal(["accepted", "already_friends"], new[] { Accept(bob, ann), Request(bob, ann) });
        Assert.True(Lists(ann) is { friends: [{ snapshot: "{}", level: 7, elo: -1 }], outgoing: [] });
        object respect = new { p_profile_id = bob.Id, p_subject = "car" };
        Assert.Equal(["given", "already"], new[] { Said(ann.Ask("give_respect", respect)), Said(ann.Ask("give_respect", respect)) });
        bob.Ask("publish_showcase", new { p_car_id = Wagon, p_snapshot = "{}", p_picked = true, p_level = 7 });
        // Respect stays with the car shown when it was given, although Bob now shows the Wagon.
        Assert.True(Lists(bob).respects is [{ car_id: Coupe } given] && given.handle == ann.Handle);

        bob.Ask("block_player", new { p_profile_id = ann.Id });
        // The blocked side removing the friendship must not lift the block, which is why one entry
        // is still expected.
        ann.Ask("remove_friend", new { p_profile_id = bob.Id });
        Assert.True(Lists(bob) is { friends: [], blocked.Length: 1, respects: [] });
        Assert.Equal(["player_not_found", "player_not_found", "not_friends"],
            new[] { Request(ann, bob), Said(ann.Ask("get_profile_card", respect)), Said(ann.Ask("give_respect", respect)) });
    }

    [Fact]
    public void NewsAreRecordsBeatenSinceTheLastLook()
    {
        Caller ann = SignUp("Ann"), bob = SignUp("Bob");
        ann.Drive(Stage, Coupe, 60_000);
        Pass(TimeSpan.FromSeconds(1));
        bob.Drive(Stage, Wagon, 59_000);
        ann.Befriend(bob);
        // Bob was already faster when the friendship began, so that record is no news.
        Assert.Empty(Lists(ann).news);

        Pass(TimeSpan.FromSeconds(1));
        bob.Drive(Stage, Wagon, 58_000);
        // Times are compared per track and not per car: 58,000 in the Wagon beats 60,000 in the
        // Coupe.
        Assert.True(Lists(ann).news is [{ kind: "time", track_id: Stage, their_value: 58_000, my_value: 60_000, car_id: Wagon }]);
        Assert.Empty(Lists(bob).news);
        ann.Ask("mark_friend_news_seen");
        Assert.Empty(Lists(ann).news);
    }

    [Fact]
    public void AHiddenLobbyShowsOnlyToTheInvitedAndLapses()
    {
        Caller ann = SignUp("Ann"), bob = SignUp("Bob"), cat = SignUp("Cat"), eve = SignUp("Eve");
        ann.Befriend(bob);
        ann.Befriend(cat);
        string code = NewRoom(ann).code;
        Assert.Equal("forbidden", bob.Ask("open_lobby", new { p_join_code = code, p_track = Route, p_mode = "", p_visible = true }).Error);
        void Open(bool visible) => ann.Ask("open_lobby", new { p_join_code = code, p_track = Route, p_mode = "", p_visible = visible });
        // For Bob, Cat and Eve in turn, null means the lobby is not listed, false that it is
        // listed, and true that it is listed with an invitation. More than one lobby would throw.
        bool?[] Invited() =>
            [.. new[] { bob, cat, eve }.Select(who => who.Ask("get_lobbies").As<FriendLobby[]>().SingleOrDefault()?.invited)];

        Open(visible: false);
        Assert.Equal("invited", Said(ann.Ask("invite_to_lobby", new { p_profile_id = bob.Id })));
        Assert.Equal("not_friends", Said(ann.Ask("invite_to_lobby", new { p_profile_id = eve.Id })));
        Assert.Equal([true, null, null], Invited());
        Open(visible: true);
        // Making the lobby visible adds friends only; Eve still sees nothing.
        Assert.Equal([true, false, null], Invited());
        string room = eve.Send("POST /rooms/join", new { code }).As<RoomSeat>().room_id;
        // The lobby is off every one of these lists while Eve sits in the room. Once she leaves it
        // returns, with Bob's invitation intact.
        Assert.Equal([null, null, null], Invited());
        eve.Send("POST /rooms/leave", new { room_id = room });
        Assert.Equal([true, false, null], Invited());
        Pass(TimeSpan.FromDays(1), bob, cat, eve);
        Assert.Equal([null, null, null], Invited());
    }

    [Fact]
    public void AHostWhoMovesToAnotherComputerStaysListed()
    {
        Caller ann = SignUp("Ann"), bob = SignUp("Bob");
        ann.Befriend(bob);
        string Open()
        {
            string code = NewRoom(ann).code;
            ann.Ask("open_lobby", new { p_join_code = code, p_track = Route, p_mode = "", p_visible = true });
            return code;
        }
        string Seen() => bob.Ask("get_lobbies").As<FriendLobby[]>().SingleOrDefault()?.join_code;

        (string first, string second) = (Open(), Open());
        // Closing by the old room's code must not take the new one off the list; closing without a
        // code, as below, does.
        ann.Ask("close_lobby", new { p_join_code = first });
        Assert.Equal(second, Seen());
        ann.Ask("close_lobby");
        Assert.Null(Seen());
    }

    /// <summary>
    /// Refusals come as an error and successes as a string, so both can be compared in one list.
    /// </summary>
    static string Said(Reply reply) => reply.Error ?? reply.As<string>();

    static FriendsSnapshot Lists(Caller caller) => caller.Ask("get_friends").As<FriendsSnapshot>();
}
