/*
 * Keeps the list of pictures the game asks for, the shot list that Shot.ReadAll returns and the
 * picture assets in step. The wanted paths are gathered from the content itself, so a new track,
 * event, story line or tile needs a shot and a picture before this passes.
 */
namespace Vantor.Tests.UI;

public sealed class ArtworkTests : SceneTest
{
    [Fact]
    public void EveryRoadLookTileEventAndStoryHasItsPicture()
    {
        // A track needs six pictures, three times of day in two weathers. Dots in an event's file
        // name become underscores, so a.b asks for a_b_artwork.
        string[] wanted =
        [
            .. from track in ContentRegistry.Tracks
               from time in (TrackTimeOfDay[])[TrackTimeOfDay.Day, TrackTimeOfDay.Sunset, TrackTimeOfDay.Night]
               from weather in (TrackWeather[])[TrackWeather.Clear, TrackWeather.Rain]
               select $"{TrackDefinition.KeyArtFolder}/{TrackDefinition.KeyArtName(track.Name, new TrackConditions(time, weather))}",
            .. Assets.PathsIn("CareerEvents").Select(path => $"StoryArtwork/Events/{Path.GetFileName(path).Replace('.', '_')}_artwork"),
            .. from path in Assets.PathsIn("Dialogues")
               from line in Assets.Load<DialogueDefinition>(path).Lines
               where line.PicturePath != null
               select line.PicturePath,
            .. Enum.GetNames<PreviewArtworkId>().Select(tile => "UI/Tiles/" + tile),
            "App/Icon", "CutsceneFx/SnowMorning",
        ];
        HashSet<string> taken = [.. Shot.ReadAll().Select(shot => shot.Path)];
        Assert.All(wanted, path => Assert.True(taken.Contains(path), $"Stills.shots has no line for {path}"));
        // The other direction: a shot for a picture nobody wants fails as well.
        Assert.Empty(taken.Except(wanted));
        Assert.All(wanted, path => Assert.True(Assets.Exists(path), $"Run ./tool artwork {path}"));
        Assert.All(Enum.GetValues<PreviewArtworkId>(), tile => Assert.IsType<Sprite>(PreviewArtworkCatalog.Get(tile)));
    }
}
