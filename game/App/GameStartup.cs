using Vantor.Localization;
using Vantor.Rendering;

namespace Vantor.App;

/// <summary>What the game does on its way to the first frame, stage by stage.</summary>
public static class GameStartup
{
    public static Startup Stages => new()
    {
        StaticResets =
        [
        ],
        BeforeFirstScene =
        [
            LocalizationBootstrap.Boot,
            LightingGlobals.Install,
        ],
        AfterFirstScene =
        [
        ],
    };
}
