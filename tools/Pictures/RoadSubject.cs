using Vantor.Bakery.Levels;

namespace Vantor.Tools;

/// <summary>A road from the driver's place, so many metres into a stage or a level, or at a place on a leg of the level's text.</summary>
public sealed class RoadSubject : IPictureSubject
{
    /// <summary>Long enough for the rain to have landed and the lamps to have been chosen.</summary>
    const float SettleSeconds = 0.7f;

    public string Name => "road";
    public string Example => "vuzezad-s1+250, Vuzezad+ledge+15 [--view driver|chase|above] [--reversed]";

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+', 2);
        string place = parts.ElementAtOrDefault(1) ?? "0";
        float metres = float.TryParse(place, out float given) ? given : OnLeg(parts[0], place);
        var view = new RoadView(parts[0]);
        view.Track.DriveReversed ^= arguments.Has("reversed");
        view.Show(RoadView.ConditionsOf(arguments));
        view.MoveTo(metres, arguments.Get("view", Viewpoint.Driver));
        GameLoop.AdvanceFor(SettleSeconds);
        return Pictures.Capture();
    }

    float OnLeg(string level, string place)
    {
        int sign = place.IndexOfAny(['+', '-']);
        string name = sign < 0 ? place : place[..sign];
        float past = 0;
        var draft = LevelDraft.Keys.Contains(level) ? LevelDraft.Of(level) : null;
        var leg = draft?.Source.Course.Legs.Find(leg => leg.Name == name);
        if (leg == null || (sign >= 0 && !float.TryParse(place[sign..], out past))) throw new UsageException($"Expected road:{Example}");
        return draft.Layout.Along(draft.Source.PlaceAt(leg.Start + past));
    }
}
