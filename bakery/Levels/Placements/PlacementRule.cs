namespace Vantor.Bakery.Levels;

/// <summary>What a placement rule follows.</summary>
public enum PlacementSource { Grid, Corner, Junction, Crossing, Front, Line, Lot, Rail, RailCrossing }

/// <summary>Which side of the road a grid rule uses.</summary>
public enum LightSide { Alternate, OuterOfCurve, KeepSide }

public enum CornerWhere { Run, Apex, BeforeEntry }

public enum CornerSide { Outside, Inside, Traffic }

public enum LotPart { Door, Gap }

/// <summary>One row of "this kind of object follows the road like so". Lengths are metres, angles degrees.</summary>
public struct PlacementRule
{
    public int id;                   // never 0, which marks what was placed by hand
    public string name;
    public PlacementSource source;
    public string kind;
    public string altKind;           // on left-hand corners; on a grid or a line every nth
    public int everyNth;
    public float spacing;
    public float phase;              // shifts a grid along the road
    public LightSide sidePolicy;
    public int keepSide;
    public float bendChordCap;       // the pitch shortens so that a chord cuts no more than this inside a bend
    public int wireSet;              // -1: a grid strings no wires, a line rule dresses every line

    public float minTurn, maxTurn;   // a maximum of 0 is no limit
    public float minSeverity;
    public CornerWhere where;
    public CornerSide side;
    public float before;             // ahead of a corner's entry or of a side road's stop line

    public float setBack;            // 0: the kind's own
    public float setBackRail;        // behind a guard rail; 0: the same
    public float slideStep;          // a refused station tries this much earlier and later ...
    public int slideTries;           // ... this many times
    public bool flip;                // and then the other side
    public float minSameCategory;

    public bool frontsOnly;
    public LotPart lotPart;
    public float chance;

    public string[] inTurn;          // kinds that take turns at all places of the rule
}
