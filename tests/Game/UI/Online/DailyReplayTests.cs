/*
 * Builds a replay from a handmade ghost, as if the server had sent it, and follows it from the
 * daily race screen into playback and back, checking that the cover hides the loading and that
 * nothing of the replay's world is left behind.
 */
using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Online;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tests.UI.Online;

public sealed class DailyReplayTests : SceneTest
{
    [Fact]
    public void AReplayFromTheServerOpensUnderItsCoverAndTakesItsWorldAlong()
    {
        var player = ScriptedPlayer.Boot("--screen DailyRace --save mid --open-held");
        CarDefinition car = ContentRegistry.GetCarById("Citizen");
        TrackDefinition track = ContentRegistry.GetTrackById("Vuzezad");
        // Forty points along the raced line are enough for a ghost that moves; its rotation does
        // not matter here.
        GhostRecorder.Sample[] samples = [.. track.RacedCenterline.Take(40).Select(point => new GhostRecorder.Sample(point, Quaternion.Identity))];
        byte[] ghost = GhostRecorder.BuildGhostBytes(GhostRecorder.CaptureMetadataFor(car), [], samples);
        ReplayRecording replay = DailyReplayEntryFlow.Build(new DailyReplayManifest
        {
            track_id = track.Id, kind = DailyReplayEntryFlow.Personal, cars = [new() { rank = 1, username = "Ann", is_me = true, ghost_bytes = ghost }],
        });
        SelectionState.SelectedTrack = track;
        Assert.True(player.Navigator.StartReplay(replay));
        player.WaitUntil(() => player.CurrentScreen == typeof(ReplayScreenView), "the replay");
        // The replay screen is already current while the cover still hides everything, and
        // playback has to wait at 0 so that its start is not missed.
        Assert.True(player.Navigator.Host.HidesAll && LastRaceReplayManager.Instance.PlaybackTime == 0f);
        player.WaitUntil(() => !player.Navigator.TransitionRunning, "the cover to lift").CheckScreen();

        player.Back().WaitFor<DailyRaceScreenView>().Settle().CheckScreen();
        // Leaving must unload the track and remove the cars that the replay created.
        Assert.Null(GameManager.Instance.Track);
        Assert.DoesNotContain(Scenes.FindAll<CarController_V2>(Search.All), found => found.Node.Name.StartsWith("ReplaySource"));
    }
}
