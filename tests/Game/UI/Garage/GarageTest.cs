using Vantor.UI.Garage;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

/// <summary>The real game in the garage, by default half way through the season, with Silver to spare.</summary>
public abstract class GarageTest : SceneTest
{
    protected GarageTest(string options = "--save mid")
    {
        Player = ScriptedPlayer.Boot($"--screen Garage {options}");
        StoryEconomy.AddCash(200_000, CurrencyFlow.Unknown);
    }

    protected ScriptedPlayer Player { get; }
    protected GarageScreenView Garage => Player.View<GarageScreenView>();
    protected static CarDefinition Car => SelectionState.SelectedCar;
    protected static int Silver => StoryEconomy.Cash;

    /// <summary>Taps one thing after another, and gives the camera and the panel time to arrive after each.</summary>
    protected ScriptedPlayer Open(params string[] targets)
    {
        foreach (string target in targets) Player.Tap(target).Wait(0.7f).Settle();
        return Player;
    }

    protected ScriptedPlayer TapCard(Predicate<object> item)
    {
        int index = Garage.Items.ToList().FindIndex(item);
        var grid = Garage.Node.FindInChildren<VerticalCardGrid>(Search.ActiveOnly);
        grid?.ScrollTo(index);
        var cards = grid?.Cards ?? Garage.Node.FindInChildren<HorizontalCarousel>().Cards;
        return Player.Frame().Tap(cards[index].VisualRect.Node).Wait(0.6f).Settle();
    }

    /// <summary>Presses the popup's button that pays, twice, as an eager player does.</summary>
    protected ScriptedPlayer Pay()
    {
        Node slab = Player.Popups.Top.Node.FindAllInChildren<Slab>().Last().Node;
        Vector2 pixel = slab.Rect().ScreenRect.Center;
        return Player.CheckScreen().TapAt(pixel).TapAt(pixel).Wait(0.7f).Settle();
    }
}
