using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// What a race draws, as the mean of many frames: each material, or with --meshes each mesh. It takes the options of a drive, and --rivals.
/// --after S: from that second on; --seconds N: for so long. --scene ID: a cutscene in its place.
/// </summary>
public sealed class DrawsBench : IBench
{
    const float SecondsBetweenFrames = 1f;

    public string Name => "draws";

    public void Run(Arguments arguments)
    {
        if (arguments.Has("scene")) SceneRehearsal.Begin(ScriptedPlayer.Boot("--screen Sample"), ContentRegistry.GetCutsceneById(arguments.Get("scene", "")));
        else TestDrive.Open(DriveSetup.From(arguments.Get<string>("stage", null), arguments)).StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(arguments.Get("after", 5f));
        int frames = arguments.Get("seconds", 40);
        Dictionary<string, (int Draws, int Triangles)> counts = [];
        bool byMesh = arguments.Has("meshes");
        void Count(DrawItem item, int triangles)
        {
            string name = item.Material.Shader + " " + (byMesh ? $"{item.Mesh} {item.SubMesh}" : item.Material.Name);
            (int draws, int sum) = counts.GetValueOrDefault(name);
            counts[name] = (draws + 1, sum + triangles);
        }
        for (int frame = 0; frame < frames; frame++)
        {
            GameLoop.AdvanceFor(SecondsBetweenFrames);
            Pictures.DrawFrame(1f / 60f);
            Graphics.Drawn = Count;
            Pictures.DrawFrame(1f / 60f);
            Graphics.Drawn = null;
        }
        foreach (var (name, (draws, triangles)) in counts.OrderByDescending(entry => entry.Value.Triangles + 100 * entry.Value.Draws))
            Console.WriteLine($"{(double)draws / frames,8:0.0} draws {triangles / frames,8} triangles  {name}");
        Console.WriteLine($"{counts.Values.Sum(c => c.Draws) / (double)frames,8:0.0} draws {counts.Values.Sum(c => c.Triangles) / frames,8} triangles");
    }
}
