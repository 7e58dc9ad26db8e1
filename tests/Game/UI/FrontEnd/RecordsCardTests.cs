/*
 * Shows the "Standing" page and moves the game clock by hand, checking which texts are active
 * after each turn of the card.
 */
namespace Vantor.Tests.UI.FrontEnd;

public sealed class RecordsCardTests : SceneTest
{
    [Fact]
    public void TheCardTurnsThroughTheRecordsAndShowsTheOwnPlaceOnlyBelowTheTop()
    {
        Node page = WidgetsSubject.Show("Standing");
        // Searches the tree anew at each call, so an assertion sees the texts active at that
        // moment.
        string[] Shown() => [.. page.FindAllInChildren<Text>().Where(text => text.Node.IsActiveInTree).Select(text => text.Value)];
        Assert.Superset(new HashSet<string> { "KAITO", "1:23.45", "#1,204", "TIMED", "LOADING..." }, Shown().ToHashSet());

        GameLoop.AdvanceFor(4.6f);
        Assert.Contains("48,200", Shown());
        Assert.Single(Shown(), "YOU");
        GameLoop.AdvanceFor(4.6f);
        Assert.Contains("TIMED", Shown());
    }
}
