namespace Vantor.Tests;

/// <summary>The real game on the sample screen, for a player who has the prologue behind them.</summary>
public abstract class MenuTest : SceneTest
{
    protected MenuTest()
    {
        Player = ScriptedPlayer.Boot("--screen Sample --save mid");
    }

    protected ScriptedPlayer Player { get; }
}
