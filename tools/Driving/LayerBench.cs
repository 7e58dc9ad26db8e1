using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// What each shader costs in a race that is stopped at several places. It takes the options of a drive, --rivals, and
/// --only SHADER,SHADER.
/// </summary>
public sealed class LayerBench : IBench
{
    const int Places = 6;
    const float SecondsBetweenPlaces = 5f;

    public string Name => "layers";

    public void Run(Arguments arguments)
    {
        TestDrive.Open(DriveSetup.From(arguments.Get<string>("stage", null), arguments)).StartAutopilot(cornerBias: 1f);
        var costs = new ShaderCosts(arguments.Get("only", "").Split(','));
        for (int place = 0; place < Places; place++)
        {
            for (float time = 0f; time < SecondsBetweenPlaces; time += 0.1f) Pictures.DrawFrame(0.1f);
            costs.Add();
        }
        costs.Report();
    }
}
