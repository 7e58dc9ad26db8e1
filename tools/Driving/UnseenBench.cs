namespace Vantor.Tools;

/// <summary>
/// What each thing of a road costs in triangles, and how many pixels of the picture it changes, seen from the chase camera. --stage NAME,
/// --time and --weather; --from, --to and --every choose the places by metres.
/// </summary>
public sealed class UnseenBench : IBench
{
    const int FewestTriangles = 100, FramesForMistToSettle = 4;

    public string Name => "unseen";

    public void Run(Arguments arguments)
    {
        var view = new RoadView(arguments.Get("stage", "vuzezad-s1"));
        view.Show(RoadView.ConditionsOf(arguments));
        float from = arguments.Get("from", 50f);
        for (float metres = from; metres <= arguments.Get("to", from); metres += arguments.Get("every", 50f))
        {
            view.MoveTo(metres, Viewpoint.Chase);
            for (int frame = 0; frame < FramesForMistToSettle; frame++) Pictures.DrawFrame();
            ReportPlace(view, metres);
        }
    }

    static void ReportPlace(RoadView view, float metres)
    {
        Pictures.Capture(seconds: 0f);
        Color32[] whole = [.. Pictures.Capture(seconds: 0f).Pixels<Color32>()];
        int triangles = Graphics.Triangles;
        Console.WriteLine($"{metres:0} m, {triangles} triangles");
        List<(int Triangles, int Pixels, string Name)> costs = [];
        foreach (var renderer in view.Track.Node.FindAllInChildren<Renderer>().Where(renderer => renderer.IsVisible && !renderer.ForcedOff).ToList())
        {
            renderer.ForcedOff = true;
            var pixels = Pictures.Capture(seconds: 0f).Pixels<Color32>();
            int spent = triangles - Graphics.Triangles, changed = 0;
            renderer.ForcedOff = false;
            if (spent < FewestTriangles) continue;
            for (int i = 0; i < whole.Length; i++) changed += pixels[i] != whole[i] ? 1 : 0;
            costs.Add((spent, changed, $"{renderer.Node.Parent?.Name}/{renderer.Node.Name}"));
        }
        foreach (var (spent, changed, name) in costs.OrderByDescending(cost => cost.Triangles))
            Console.WriteLine($"{spent,8} triangles {changed,8} pixels  {name}");
    }
}
