namespace Vantor.Tests.CityMap;

/// <summary>Visits the map at any point of the season.</summary>
public abstract class MapTest : SceneTest
{
    protected const string Sprint = "s1.sprint.race2";

    protected static MapVisit Before(string step) => new MapVisit(new Arguments()).Before(step).Rest();

    /// <summary>From a spot below the sky where no pin stands, by shares of the screen.</summary>
    protected static void Swipe(MapVisit visit, Vector2 by)
    {
        Vector2 size = new(Screen.Width, Screen.Height), from = size * new Vector2(0.5f, 0.9f);
        visit.Player.Touch(PointerAction.Down, from);
        for (int i = 1; i <= 8; i++) visit.Player.Touch(PointerAction.Move, from + by * size * i / 8f);
        visit.Player.Touch(PointerAction.Up, from + by * size);
        visit.Rest();
    }
}
