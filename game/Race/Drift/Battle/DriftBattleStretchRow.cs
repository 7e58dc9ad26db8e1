namespace Vantor.Race;

/// <summary>How one stretch of a drift battle went. Stretches are numbered from 1.</summary>
public readonly record struct DriftBattleStretchRow(int Number, int PlayerPoints, int RivalPoints, bool Decided, bool PlayerWon)
{
    public static DriftBattleStretchRow Open(int number) => new(number, 0, 0, Decided: false, PlayerWon: false);
}
