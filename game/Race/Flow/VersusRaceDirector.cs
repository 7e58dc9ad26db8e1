namespace Vantor.Race;

/// <summary>Hands each turn's time to a match of two players on one device.</summary>
public sealed class VersusRaceDirector : Component
{
    protected override void OnEnable() => FinishLineTrigger.RunFinished += ReportTurn;

    protected override void OnDisable() => FinishLineTrigger.RunFinished -= ReportTurn;

    static void ReportTurn()
    {
        if (VersusContext.IsActive) VersusContext.ReportRunFinished(FinishLineTrigger.Instance?.RunElapsed ?? 0f);
    }
}
