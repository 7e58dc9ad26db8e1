using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// What each shader costs in a race that is stopped at several places. It takes the options of a drive, --rivals, and
/// --only SHADER,SHADER. --after and --every choose the places by seconds, --places says how many.
/// </summary>
public sealed class LayerBench : IBench
{
    const float FrameSeconds = 1f / 60f;

    public string Name => "layers";

    public void Run(Arguments arguments)
    {
        TestDrive.Open(DriveSetup.From(arguments.Get<string>("stage", null), arguments)).StartAutopilot(cornerBias: 1f);
        var costs = new ShaderCosts(arguments.Get("only", "").Split(','));
        int places = arguments.Get("places", 6);
        float every = arguments.Get("every", 5f);
        for (float time = every; time < arguments.Get("after", 0f); time += FrameSeconds) GameLoop.Advance(FrameSeconds);
        for (int place = 0; place < places; place++)
        {
            for (float time = 0f; time < every; time += FrameSeconds) Pictures.DrawFrame(FrameSeconds);
            costs.Add();
        }
        costs.Report();
    }
}
