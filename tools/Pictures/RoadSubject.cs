namespace Vantor.Tools;

/// <summary>A road from the driver's place, so many metres into a stage or a level.</summary>
public sealed class RoadSubject : IPictureSubject
{
    /// <summary>Long enough for the rain to have landed and the lamps to have been chosen.</summary>
    const float SettleSeconds = 0.7f;

    public string Name => "road";
    public string Example => "vuzezad-s1+250 [--view driver|chase|above] [--reversed]";

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+', 2);
        if (!float.TryParse(parts.ElementAtOrDefault(1) ?? "0", out float metres)) throw new UsageException($"Expected road:{Example}");
        var view = new RoadView(parts[0]);
        view.Track.DriveReversed ^= arguments.Has("reversed");
        view.Show(RoadView.ConditionsOf(arguments));
        view.MoveTo(metres, arguments.Get("view", Viewpoint.Driver));
        GameLoop.AdvanceFor(SettleSeconds);
        return Pictures.Capture();
    }
}
