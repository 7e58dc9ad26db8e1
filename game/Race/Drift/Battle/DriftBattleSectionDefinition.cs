namespace Vantor.Race;

public enum DriftBattleZoneType { Outer, Inner }

public enum DriftBattleZoneSide { Left, Right }

/// <summary>A box at the road's edge through which a drifting car earns points. In metres along the road.</summary>
public record struct DriftBattleZone
{
    public DriftBattleZoneType type;
    public float start;
    public float length;
    public DriftBattleZoneSide side;
}

/// <summary>A stretch of road over which a drift battle is fought. Distances are metres along the road.</summary>
public sealed class DriftBattleSectionDefinition : Asset
{
    public const string Folder = "DriftBattle";

    public string trackId = "Dadoruri";
    public bool reversed;
    public string stageId;
    public float approachStart = 2400;
    public float judgedStart = 2543;
    public float judgedEnd = 3034;
    public int firstCornerIndex = 12;
    public int cornerCount = 3;
    public int rivalStage = -1;    // negative: the rival keeps their authored ceiling
    public BotDriverDefinition rivalDriver;
    public CarDefinition rivalCar;
    public float rivalCrashAt;    // 0: no crash
    public DriftBattleZone[] zones = [];
}
